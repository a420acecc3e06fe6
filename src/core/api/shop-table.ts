/**
 * Every endpoint of the shop. client.ts explains how to read a row. A reply is a success if its field `success` is
 * true.
 */
// prettier-ignore
export const shopTable = {
  setup: 'GET /fenwshop/common/init | success',
  release: 'GET /fenwshop/common/update | success',
  uploadTicket: 'GET /fenwshop/common/uploadData | success',
  counts: 'POST /fenwshop/user/refresh | success',
  talks: 'GET /fenwshop/chat/list | success',
  talk: 'POST /fenwshop/chat/history to_id page | success',
  shopOf: 'POST /fenwshop/shop/shop id type | success',
  addresses: 'GET /fenwshop/address/getaddress page | success',
  saveAddress: 'POST /fenwshop/address/address data type | success',
  ticketOrderSum: 'POST /v1/kvra/Ball/ticketOrderdetail id | success',
  deleteAddress: 'POST /fenwshop/address/deladdress id | success',

  // Front pages and their blocks
  page: 'GET /fenwshop/page/index ... | success',
  blockArticles: 'GET /fenwshop/page/article ids | success',
  headlines: 'GET /fenwshop/page/headlines | success',
  blockActivity: 'GET /fenwshop/page/activity data | success',
  blockCategory: 'GET /fenwshop/page/category col data | success',
  blockGoods: 'GET /fenwshop/page/goods ids | success',
  endedLive: 'GET /fenwshop/live/endLive id | success',
  articles: 'POST /fenwshop/article/getList type page | success',
  article: 'GET /fenwshop/article/details id | success',
  advert: 'GET /fenwshop/article/adDetails id | success',

  // Goods and shops
  goods: 'GET /fenwshop/product/goods ... | success',
  goodsList: 'GET /fenwshop/product/lists search sort order page filter op | success',
  goodsFilters: 'GET /fenwshop/product/drawer search category_id | success',
  likes: 'GET /fenwshop/product/likes pages page | success',
  favourite: 'POST /fenwshop/product/follow id | success',
  reviews: 'GET /fenwshop/product/comment id page tag | success',
  shopPage: 'GET /fenwshop/shop/page id | success',
  followShop: 'POST /fenwshop/shop/follow id | success',

  // Posts of shops, and the comments on them
  findMenu: 'GET /fenwshop/find/menu device | success',
  finds: 'GET /fenwshop/find/find page type | success',
  likeFind: 'POST /fenwshop/find/setFollow id | success',
  likedFinds: 'GET /fenwshop/find/follow page | success',
  find: 'GET /fenwshop/find/details id | success',
  findsOf: 'GET /fenwshop/find/lists id shop_id page | success',
  findComments: 'GET /fenwshop/find/comments find_id | success',
  likeFindComment: 'GET /fenwshop/find/commentsLike id state | success',
  commentFind: 'POST /fenwshop/find/addComments find_id content | success',

  // Coupons, the checkout and its payment
  coupons: 'GET /fenwshop/coupon/getList type page | success',
  myCoupons: 'GET /fenwshop/coupon/getMyList state page | success',
  couponGoods: 'GET /fenwshop/coupon/apply id page | success',
  couponsFor: 'POST /fenwshop/coupon/query shop_id goods_id shop_category_id price | success',
  receiveCoupon: 'POST /fenwshop/coupon/receive id | success',
  priceOrder: 'POST /fenwshop/order/getOrderGoodsList data address_id | success',
  addOrder: 'POST /fenwshop/order/addOrder order | success',
  orders: 'GET /fenwshop/order/getOrderList state page | success',
  orderSum: 'POST /fenwshop/pay/getPay order_id | success',
  payOrders: 'POST /fenwshop/pay/payment type method code order_id | success',

  // After the purchase
  order: 'GET /fenwshop/order/getOrderInfo id | success',
  cancelOrder: 'POST /fenwshop/order/cancelOrder id | success',
  deleteOrder: 'POST /fenwshop/order/delOrder id | success',
  receiveOrder: 'POST /fenwshop/order/confirmOrder id | success',
  moveOrder: 'POST /fenwshop/order/editOrderAddress id address_id | success',
  parcel: 'POST /fenwshop/order/getLogistics id | success',
  reviewOrder: 'POST /fenwshop/order/commentOrder order_id shop goodsList | success',
  myReviews: 'GET /fenwshop/user/comment page | success',
  askRefund: 'POST /fenwshop/refund/addApply ... | success',
  editRefund: 'POST /fenwshop/refund/editRefund ... | success',
  refunds: 'POST /fenwshop/refund/refundList page | success',
  refund: 'GET /fenwshop/refund/getRefundInfo id | success',
  closeRefund: 'GET /fenwshop/refund/closeRefund id | success',
  askPlatform: 'GET /fenwshop/refund/arbitrationRefund id | success',
  sendBack: 'POST /fenwshop/refund/toExpress id express_no express_name | success',
  refundLog: 'GET /fenwshop/refund/getRefundLog id | success',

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

  // Chats: goods and orders to show to a shop, and messages to customer service
  seenGoodsOf: 'POST /fenwshop/product/getBrowsingToShop shop_id | success',
  ordersFrom: 'POST /fenwshop/order/getOrderListToShop shop_id | success',
  greetDesk: 'POST /fenwshop/chat/hello id type form_id | success',
  askDesk: 'POST /fenwshop/chat/service id type to_id form message createtime | success',

  // Favourite goods, followed shops and goods that were looked at
  favourites: 'GET /fenwshop/product/collect page | success',
  followedShops: 'GET /fenwshop/shop/followList page | success',
  footprints: 'GET /fenwshop/product/footprint page | success',

  // The shop's own sign-in and registration, and the user's profile
  checkMobileExists: 'GET /fenwshop/validate/check_mobile_exist mobile | success',
  checkMobileFree: 'GET /fenwshop/validate/check_mobile_available mobile | success',
  sendCode: 'GET /fenwshop/sms/send event mobile | success',
  enterByPassword: 'POST /fenwshop/user/login account password client_id | success',
  enterByCode: 'POST /fenwshop/user/mobilelogin mobile captcha client_id | success',
  enterByAccount: 'POST /fenwshop/user/third platform loginData client_id | success',
  register: 'POST /fenwshop/user/register mobile captcha client_id | success',
  completeProfile: 'POST /fenwshop/user/perfect third_id avatarUrl nickName gender | success',
  resetPassword: 'POST /fenwshop/user/resetpwd mobile captcha newpassword | success',
  signOut: 'GET /fenwshop/user/logout client_id | success',
  saveProfile: 'POST /fenwshop/user/profile username nickname gender birthday avatar | success',

  // Feedback, complaints, the application to open a shop, and notices
  sendFeedback: 'POST /fenwshop/feedback/add device score content images contact | success',
  feedbacks: 'GET /fenwshop/feedback/lists page | success',
  complain: 'POST /fenwshop/complaint/add type complaint_user_id complaint_goods_id complaint_shop_id images content reason | success',
  complaints: 'GET /fenwshop/complaint/lists page | success',
  application: 'GET /fenwshop/shop/apply | success',
  apply: 'POST /fenwshop/shop/apply ... | success',
  about: 'GET /fenwshop/common/about | success',
  notices: 'GET /fenwshop/notice/getNoticeList type page | success',
  posterTemplates: 'POST /fenwshop/common/qrcode | success',
} as const
