/** A shelf of the shop. Its id begins with that of the shelf that it belongs to: 跑鞋 is 11, 缓震跑鞋 is 111. */
export interface Category {
  id: number
  name: string
  ware: string
  about?: string
  within: Category[]
}

const shelf = (id: number, name: string, ware: string, within: Category[] = [], about?: string): Category => ({
  id,
  name,
  ware,
  within,
  about,
})

export const categories = [
  shelf(
    1,
    '跑步',
    'shoe-coral',
    [
      shelf(11, '跑鞋', 'shoe-coral', [shelf(111, '缓震跑鞋', 'shoe-coral'), shelf(112, '越野跑鞋', 'shoe-mint')]),
      shelf(12, '跑步装备', 'watch-blue', [shelf(121, '运动手表', 'watch-blue'), shelf(122, '跑步帽', 'cap-sun')]),
    ],
    '鸢江边的每一公里',
  ),
  shelf(
    2,
    '服饰',
    'tee-mint',
    [
      shelf(21, '上装', 'tee-mint', [shelf(211, '速干上衣', 'tee-mint'), shelf(212, '羊毛上衣', 'tee-violet')]),
      shelf(22, '配件', 'socks-mint', [shelf(221, '运动袜', 'socks-mint'), shelf(222, '运动毛巾', 'towel-sun')]),
    ],
    '出汗也干爽',
  ),
  shelf(
    3,
    '球类',
    'ball-sun',
    [shelf(31, '篮球', 'ball-sun', [shelf(311, '室外篮球', 'ball-sun'), shelf(312, '比赛用球', 'ball-coral')])],
    '缺人喊一声',
  ),
  shelf(
    4,
    '健身',
    'bells-blue',
    [
      shelf(41, '力量', 'bells-blue', [shelf(411, '哑铃', 'bells-blue')]),
      shelf(42, '有氧', 'rope-coral', [shelf(421, '跳绳', 'rope-coral')]),
    ],
    '在家也能练',
  ),
  shelf(
    5,
    '户外',
    'pack-violet',
    [
      shelf(51, '背包', 'pack-violet', [shelf(511, '徒步背包', 'pack-violet'), shelf(512, '越野背包', 'pack-coral')]),
      shelf(52, '补水', 'bottle-blue', [shelf(521, '运动水壶', 'bottle-blue')]),
    ],
    '去栖云山走走',
  ),
]

export const isWithin = (category: number, wanted: number | string) => String(category).startsWith(String(wanted))

export const brands = ['鸢江', '栖云', '白鹭', '东屿'].map((name, at) => ({ id: at + 1, name }))
