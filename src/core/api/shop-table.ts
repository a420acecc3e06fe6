/** Every endpoint of the shop. Its yes is the field `success`. */
// prettier-ignore
export const shopTable = {
  setup: 'GET /fenwshop/common/init | success',
  release: 'GET /fenwshop/common/update | success',
  uploadTicket: 'GET /fenwshop/common/uploadData | success',
  cart: 'GET /fenwshop/cart/list | success',
  counts: 'POST /fenwshop/user/refresh | success',
  talks: 'GET /fenwshop/chat/list | success',
  talk: 'POST /fenwshop/chat/history to_id page | success',
  shopOf: 'POST /fenwshop/shop/shop id type | success',
  addresses: 'GET /fenwshop/address/getaddress page | success',
  saveAddress: 'POST /fenwshop/address/address data type | success',
  ticketOrderSum: 'POST /v1/kvra/Ball/ticketOrderdetail id | success',
  deleteAddress: 'POST /fenwshop/address/deladdress id | success',

  // The wallet
  balance: 'POST /fenwshop/pay/getBalance | success',
  bills: 'POST /fenwshop/pay/moneyLog page | success',
  billDetails: 'GET /fenwshop/pay/details id type | success',
  recharge: 'POST /fenwshop/pay/recharge type method code money | success',
  startWithdrawal: 'POST /fenwshop/pay/initialWithdraw | success',
  withdraw: 'POST /fenwshop/pay/withdraw money account_id | success',
  withdrawals: 'POST /fenwshop/pay/withdrawLog page | success',
  accounts: 'POST /fenwshop/pay/getPayAccount | success',
  addAccount: 'POST /fenwshop/pay/addPayAccount username mobile bankCode bankName cardCode | success',
  deleteAccount: 'GET /fenwshop/pay/delPayAccount ids | success',

  // The points mall
  rewardBanners: 'GET /v1/zovazovi/index/banner | success',
  rewards: 'GET /v1/zovazovi/Index/list | success',
  points: 'GET /v1/zovazovi/Index/getUserInfo | success',
  reward: 'GET /v1/zovazovi/Index/detail id | success',
  rewardAddress: 'GET /v1/zovazovi/Index/getAddr | success',
  redeem: 'POST /v1/zovazovi/index/createOrderOne id number address_id | success',
  payRedemption: 'POST /v1/zovazovi/index/pay order_id type from | success',
  redemptions: 'POST /v1/zovazovi/index/orderList status page | success',
  redemption: 'GET /v1/zovazovi/index/orderDetail id | success',
  cancelRedemption: 'POST /v1/zovazovi/index/cancelOrder order_id shop_id | success',
  receiveRedemption: 'POST /v1/zovazovi/index/orderSign order_id | success',
  moveRedemption: 'POST /v1/zovazovi/index/saveAddress order_id address_id | success',
  afterSales: 'GET /v1/zovazovi/index/afterSale | success',

  // Daily sign-in
  signIns: 'GET /fenwshop/signin/getSignin | success',
  signIn: 'POST /fenwshop/signin/dosign | success',
  fillUp: 'GET /fenwshop/signin/fillup date | success',
  signInRanking: 'POST /fenwshop/signin/rank | success',
  pointsLog: 'POST /fenwshop/user/scoreLog page | success',
} as const
