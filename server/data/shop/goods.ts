import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { shopOf, type Shop } from './shops'

export type DeliveryMethod = 'courier' | 'counter'

/** One combination of options, such as a colour and a size. Each has its own price and stock. */
export interface Sku {
  id: number
  /** One option from each of the goods' `groups`, such as a colour and a size, in the same order. */
  options: string[]
  /** In yuan. */
  price: number
  was: number
  stock: number
}

export interface Goods {
  id: number
  shop: Shop
  title: string
  about: string
  /** Lists show the first photo. */
  photos: string[]
  groups: { name: string; options: string[] }[]
  /** The combinations of options. Goods without options have exactly one. */
  skus: Sku[]
  sold: number
  since: Date
  deliveryMethods: DeliveryMethod[]
  brand: number
  category: number
  /** Id of one of the shop's own categories, which are in `shelves`. */
  shelf: number
  /** Names and values of details, such as the weight of the goods. */
  facts: Record<string, string>
}

const PHOTO_COLOURS = { 珊瑚红: 'coral', 江水蓝: 'blue', 湖水绿: 'mint', 藤紫: 'violet', 暖阳黄: 'sun' }
type Colour = keyof typeof PHOTO_COLOURS

interface Row {
  title: string
  ware: string
  colours: Colour[]
  sizes?: [name: string, ...options: string[]]
  price: number
  was: number
  sold: number
  /** Stock of each combination of options. */
  stock: number
  category: number
  about?: string
  facts?: Record<string, string>
  deliveryMethods?: DeliveryMethod[]
  /** Sold-out combinations, as "colour size". */
  gone?: string[]
  /** Combinations that don't exist, as "colour size". */
  never?: string[]
  /** Extra price of some options, in yuan. */
  dearer?: Partial<Record<string, number>>
}

const CLOTHES_SIZES: Row['sizes'] = ['尺码', 'S', 'M', 'L', 'XL']
const SHOE_SIZES: Row['sizes'] = ['尺码', '37', '38', '39', '40', '41', '42', '43', '44']

/** Sample goods, grouped by shop, brand and the shop's own category. */
const sampleGoods: [shop: number, brand: number, shelf: number, ...Row[]][] = [
  [
    1,
    1,
    11,
    {
      title: '鸢江缓震跑鞋',
      ware: 'shoe',
      colours: ['珊瑚红', '江水蓝', '湖水绿'],
      sizes: SHOE_SIZES,
      price: 429,
      was: 569,
      sold: 1260,
      stock: 86,
      category: 111,
      about: '前掌软，落地稳。半马够用，上班也能穿。',
      facts: { 场地: '公路', 鞋底: '橡胶', 重量: '262 克' },
      never: ['湖水绿 41', '湖水绿 44', '珊瑚红 44'],
      gone: ['江水蓝 37'],
    },
    {
      title: '江岸轻跑鞋',
      ware: 'shoe',
      colours: ['江水蓝', '藤紫'],
      sizes: SHOE_SIZES,
      price: 299,
      was: 399,
      sold: 873,
      stock: 41,
      category: 111,
      facts: { 场地: '公路', 鞋底: '橡胶', 重量: '218 克' },
    },
    {
      title: '夜跑反光跑鞋',
      ware: 'shoe',
      colours: ['暖阳黄'],
      sizes: SHOE_SIZES,
      price: 459,
      was: 459,
      sold: 214,
      stock: 4,
      category: 111,
      facts: { 场地: '公路', 鞋底: '橡胶', 重量: '271 克' },
    },
  ],
  [
    1,
    3,
    12,
    {
      title: '速干运动上衣',
      ware: 'tee',
      colours: ['湖水绿', '江水蓝', '珊瑚红'],
      sizes: CLOTHES_SIZES,
      price: 129,
      was: 169,
      sold: 2315,
      stock: 60,
      category: 211,
      facts: { 面料: '聚酯纤维', 袖长: '短袖' },
    },
    {
      title: '晨跑羊毛上衣',
      ware: 'tee',
      colours: ['藤紫', '暖阳黄'],
      sizes: CLOTHES_SIZES,
      price: 189,
      was: 229,
      sold: 642,
      stock: 35,
      category: 212,
      facts: { 面料: '羊毛混纺', 袖长: '短袖' },
    },
    {
      title: '缓震跑步袜 两双',
      ware: 'socks',
      colours: ['湖水绿', '珊瑚红', '江水蓝'],
      sizes: ['尺码', '35-38', '39-42', '43-46'],
      price: 39,
      was: 49,
      sold: 5120,
      stock: 300,
      category: 221,
      facts: { 面料: '棉' },
    },
    {
      title: '赛道跑步帽',
      ware: 'cap',
      colours: ['暖阳黄', '江水蓝'],
      price: 69,
      was: 89,
      sold: 936,
      stock: 120,
      category: 122,
      facts: { 面料: '聚酯纤维' },
    },
  ],
  [
    1,
    1,
    2,
    {
      title: '计数跳绳',
      ware: 'rope',
      colours: ['珊瑚红', '江水蓝'],
      price: 59,
      was: 79,
      sold: 3921,
      stock: 250,
      category: 421,
    },
    {
      title: '可调重哑铃一对',
      ware: 'bells',
      colours: [],
      price: 399,
      was: 499,
      sold: 305,
      stock: 34,
      category: 411,
      facts: { 重量: '2 至 10 公斤' },
    },
    {
      title: '速干运动毛巾',
      ware: 'towel',
      colours: ['暖阳黄', '湖水绿'],
      price: 29.9,
      was: 39.9,
      sold: 2788,
      stock: 180,
      category: 222,
      facts: { 面料: '棉' },
    },
    {
      title: '心率运动手表',
      ware: 'watch',
      colours: ['江水蓝', '珊瑚红', '湖水绿'],
      price: 699,
      was: 899,
      sold: 418,
      stock: 22,
      category: 121,
      about: '抬腕看配速，续航十四天。',
      facts: { 防水: '50 米', 续航: '14 天' },
    },
    {
      title: '软柄钢丝跳绳',
      ware: 'rope',
      colours: ['湖水绿', '藤紫'],
      price: 35.5,
      was: 45,
      sold: 1507,
      stock: 90,
      category: 421,
    },
  ],
  [
    2,
    2,
    31,
    {
      title: '轻量徒步背包 18L',
      ware: 'pack',
      colours: ['藤紫', '湖水绿'],
      price: 259,
      was: 329,
      sold: 417,
      stock: 52,
      category: 511,
      about: '背板透气，侧袋放得下一升水壶。',
      facts: { 容量: '18 升', 防水: '防泼水' },
    },
    {
      title: '两日徒步背包 38L',
      ware: 'pack',
      colours: ['江水蓝', '暖阳黄'],
      price: 469,
      was: 559,
      sold: 128,
      stock: 17,
      category: 511,
      facts: { 容量: '38 升', 防水: '带雨罩' },
    },
    {
      title: '越野跑背心包 5L',
      ware: 'pack',
      colours: ['珊瑚红'],
      sizes: CLOTHES_SIZES,
      price: 319,
      was: 319,
      sold: 96,
      stock: 12,
      category: 512,
      facts: { 容量: '5 升' },
    },
  ],
  [
    2,
    2,
    32,
    {
      title: '运动水壶 700ml',
      ware: 'bottle',
      colours: ['江水蓝', '湖水绿'],
      price: 49,
      was: 59,
      sold: 1894,
      stock: 75,
      category: 521,
      gone: ['江水蓝'],
      facts: { 容量: '700 毫升' },
    },
    {
      title: '保温水壶',
      ware: 'bottle',
      colours: ['珊瑚红', '藤紫'],
      sizes: ['容量', '1L', '1.5L'],
      dearer: { '1.5L': 30.5 },
      price: 119,
      was: 149,
      sold: 533,
      stock: 44,
      category: 521,
      facts: { 容量: '1 升起' },
    },
  ],
  [
    2,
    2,
    4,
    {
      title: '栖云越野跑鞋',
      ware: 'shoe',
      colours: ['湖水绿', '暖阳黄'],
      sizes: SHOE_SIZES,
      price: 529,
      was: 629,
      sold: 287,
      stock: 19,
      category: 112,
      facts: { 场地: '山路', 鞋底: '深齿橡胶', 重量: '305 克' },
    },
    {
      title: '遮阳渔夫帽',
      ware: 'cap',
      colours: ['湖水绿', '藤紫'],
      price: 79,
      was: 99,
      sold: 361,
      stock: 58,
      category: 122,
    },
  ],
  [
    3,
    4,
    5,
    {
      title: '七号训练篮球',
      ware: 'ball',
      colours: ['暖阳黄', '珊瑚红'],
      price: 139,
      was: 159,
      sold: 842,
      stock: 120,
      category: 311,
      about: '水泥地也耐磨，手感不滑。',
      facts: { 场地: '室外', 材质: '橡胶' },
      deliveryMethods: ['courier'],
    },
    {
      title: '六号比赛篮球',
      ware: 'ball',
      colours: ['珊瑚红'],
      price: 229,
      was: 269,
      sold: 175,
      stock: 26,
      category: 312,
      facts: { 场地: '室内', 材质: '超细纤维' },
      deliveryMethods: ['courier'],
    },
    {
      title: '球场吸汗毛巾',
      ware: 'towel',
      colours: ['珊瑚红', '江水蓝'],
      price: 25,
      was: 25,
      sold: 649,
      stock: 140,
      category: 222,
      deliveryMethods: ['courier'],
    },
  ],
]

/** Combines every colour with every size, except for combinations that don't exist. */
function skusOf(row: Row, goods: number): Sku[] {
  const { colours, sizes, price, was, stock, gone = [], never = [], dearer = {} } = row
  const [, ...named] = sizes ?? []
  const choices = (colours.length ? colours : ['']).flatMap(colour =>
    (named.length ? named : ['']).map(size => [colour, size].filter(Boolean)),
  )
  return choices
    .filter(options => !never.includes(options.join(' ')))
    .map((options, at) => ({
      id: goods * 100 + at + 1,
      options,
      price: price + (dearer[options.at(-1) ?? ''] ?? 0),
      was: was + (dearer[options.at(-1) ?? ''] ?? 0),
      stock: gone.includes(options.join(' ')) ? 0 : stock,
    }))
}

function goodsFrom(row: Row, id: number, shop: Shop, brand: number, shelf: number): Goods {
  const { title, about = '', ware, colours, sizes, sold, category, facts = {} } = row
  const [size = '', ...named] = sizes ?? []
  return {
    id,
    shop,
    title,
    about,
    photos: (colours.length ? colours : (['江水蓝'] as const)).map(colour => `ware-${ware}-${PHOTO_COLOURS[colour]}`),
    groups: [
      { name: '颜色', options: colours },
      { name: size, options: named },
    ].filter(({ options }) => options.length),
    skus: skusOf(row, id),
    sold,
    since: inDays(-id * 4, '10:00'),
    deliveryMethods: row.deliveryMethods ?? ['courier', 'counter'],
    brand,
    category,
    shelf,
    facts,
  }
}

export const goods: Goods[] = sampleGoods
  .flatMap(([shop, brand, shelf, ...rows]) => rows.map(row => ({ shop: shopOf(shop), brand, shelf, row })))
  .map(({ shop, brand, shelf, row }, at) => goodsFrom(row, at + 1, shop, brand, shelf))

export const goodsOf = (id?: number | string) => goods.find(goods => goods.id === Number(id)) ?? refuse('商品已下架')

/** The combination of options with that id, or the only one that there is. */
export const skuOf = ({ skus }: Goods, id?: number | string) =>
  skus.find(sku => sku.id === Number(id)) ?? (skus.length === 1 ? skus[0]! : refuse('请选择商品规格'))

/** The photo for a combination of options. Goods in several colours have one photo for each colour. */
export const photoOf = ({ photos, groups }: Goods, { options }: Sku) =>
  photos[groups[0]?.options.indexOf(options[0]!) ?? 0] ?? photos[0]!

/** The cheapest combination of options, whose price is shown in lists. */
export const cheapest = ({ skus }: Goods) => skus.reduce((best, sku) => (sku.price < best.price ? sku : best))
