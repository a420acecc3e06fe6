import { brand, duo, glyph } from '../icons'
import { logo } from '../logo'
import { coin, done, stamp } from '../marks'
import { PEOPLE } from '../people'
import { blueField, empty, figure, scene } from '../scene'
import { box, drawing, type Picture } from '../svg'

const { man, yuan, lu } = PEOPLE

/** Each bank's colour. The pages write the bank's name beside the icon. */
const BANKS = {
  ICBC: '#c7252b',
  ABC: '#0b8f70',
  PSBC: '#0a7a3f',
  CCB: '#1258a8',
  CMB: '#b5232b',
  BOC: '#b0172a',
  COMM: '#1d3f8f',
  SPDB: '#14418c',
  GDB: '#b4202a',
  CMBC: '#2b6cb0',
  PAB: '#e2571e',
  CEB: '#6a2c8c',
  CIB: '#134a97',
  CITIC: '#c4232b',
}
const banks = Object.fromEntries(
  Object.entries(BANKS).map(([name, color]) => [
    `/static/images/bank/${name}.png`,
    coin(glyph('bank-fill', 'white', 22), color, 40),
  ]),
)

/** The background of a coupon. Pages write the price to the left of the dashed line, and the terms to the right. */
const coupon = drawing(
  343,
  96,
  '<mask id="tear"><path d="M0 0h343v96H0z" fill="#fff"/><circle cx="104" r="8"/><circle cx="104" cy="96" r="8"/></mask>' +
    `<g mask="url(#tear)">${box(0, 0, 343, 96, '#fff')}${box(0, 0, 104, 96, '#165fe8')}</g>` +
    '<path d="M104 14v68" stroke="#c3cde0" stroke-width="1.5" stroke-dasharray="4 4"/>',
  { radius: 14 },
)

export const shop: Record<string, Picture> = {
  // Tab bar
  '/static/images/tabbar/index.png': glyph('house', 'soft', 26),
  '/static/images/tabbar/indexHL.png': glyph('house-fill', 'blue', 26),
  '/static/images/tabbar/category.png': glyph('squares-four', 'soft', 26),
  '/static/images/tabbar/categoryHL.png': glyph('squares-four-fill', 'blue', 26),
  '/static/images/tabbar/find.png': glyph('chat-circle-dots', 'soft', 26),
  '/static/images/tabbar/findHL.png': glyph('chat-circle-dots-fill', 'blue', 26),
  '/static/images/tabbar/cart.png': glyph('shopping-cart', 'soft', 26),
  '/static/images/tabbar/cartHL.png': glyph('shopping-cart-fill', 'blue', 26),
  '/static/images/tabbar/user.png': glyph('user-circle', 'soft', 26),
  '/static/images/tabbar/userHL.png': glyph('user-circle-fill', 'blue', 26),

  '/static/images/live/fire.png': glyph('fire-fill', '#ff5d4d', 22),
  '/static/images/live/coupons.png': duo('ticket', 'coral', 25),
  '/static/images/live/inte.png': duo('coins', 'sun', 25),
  '/static/images/live/Worth.png': done({ place: 'track', tone: 'dawn', seed: 9, people: [{ pose: 'jump', ...yuan }] }),
  '/static/images/live/notWorth.png': empty('road', 'dusk', 'walk', lu),
  '/static/images/integrals/goal.png': glyph('gift-fill', '#ff5d4d', 24),
  '/static/images/default/network_default3x.png': scene({
    width: 375,
    height: 250,
    place: 'hills',
    tone: 'night',
    seed: 6,
    people: [{ pose: 'walk', x: 0.44, size: 0.6, ground: 0.94, ...man }],
  }),
  '/static/tabbar/storefront.png': duo('storefront', 'mint'),
  '/static/sportsmeeting/beijingyanse.png': blueField({
    width: 343,
    height: 144,
    bend: { x: 330, y: 250, radius: 84, lane: 24, lanes: 6 },
  }),
  '/static/sportsmeeting/btns.png': drawing(120, 128, figure(54, 120, 118, { pose: 'carry', ...yuan })),

  // Accounts for withdrawals
  ...banks,
  '/static/images/bank/ALIPAY.png': coin(brand('alipay', '#fff', 24), '#1479d6', 40),
  '/static/images/bank/WECHAT.png': coin(brand('wechat', '#fff', 24), '#079a4b', 40),

  // Help, and opening a shop
  '/static/shop/help/chat.png': duo('chat-circle-dots', 'mint'),
  '/static/shop/help/trade.png': duo('storefront', 'coral'),
  '/static/shop/help/phone.png': duo('headset', 'sun'),
  '/static/shop/notice/order.png': duo('truck', 'mint'),
  '/static/shop/notice/notice.png': duo('bell', 'sun'),
  '/static/shop/notice/system.png': duo('megaphone', 'coral'),
  '/static/shop/apply.png': scene({
    width: 343,
    height: 120,
    place: 'road',
    tone: 'dawn',
    seed: 4,
    people: [
      { pose: 'walk', x: 0.3, size: 0.78, ...lu },
      { pose: 'jog', x: 0.68, size: 0.8, ...man },
    ],
  }),

  // Shop: logo, daily sign-in, the user's tab and coupons
  '/static/shop/common/logo.png': logo(64),
  '/static/shop/common/cup.png': glyph('trophy-fill', 'sun', 40),
  // The page writes the shop's name over this picture.
  '/static/shop/show/page_swiper.png': scene({ width: 375, height: 200, place: 'road', seed: 5 }),
  '/static/shop/user/icon_card_bag.png': duo('wallet', 'sun'),
  '/static/shop/user/icon_super_vip.png': duo('crown', 'sun'),
  '/static/shop/user/pay.png': duo('wallet', 'sun'),
  '/static/shop/user/delive.png': duo('package', 'coral'),
  '/static/shop/user/receiving.png': duo('truck', 'mint'),
  '/static/shop/user/evaluate.png': duo('chat-centered-text', 'violet'),
  '/static/shop/user/customer.png': duo('arrow-u-up-left', 'coral'),
  '/static/shop/user/comment.png': duo('star', 'violet'),
  '/static/shop/user/address.png': duo('map-pin', 'mint'),
  '/static/shop/coupon/bg_coupon_3x.png': coupon,
  '/static/shop/coupon/img_couponcentre_received_3x.png': stamp('check-bold', 'mint'),
  '/static/shop/coupon/img_coupon_beused_3x.png': stamp('ticket-fill', 'soft'),
  '/static/shop/coupon/img_coupon_failure_3x.png': stamp('clock-countdown', 'soft'),
}
