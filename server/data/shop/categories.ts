/** A category of goods. Its id begins with the id of the category above it: 跑鞋 is 11, 缓震跑鞋 is 111. */
export interface Category {
  id: number
  name: string
  ware: string
  about?: string
  within: Category[]
}

const category = (id: number, name: string, ware: string, within: Category[] = [], about?: string): Category => ({
  id,
  name,
  ware,
  within,
  about,
})

export const categories = [
  category(
    1,
    '跑步',
    'shoe-coral',
    [
      category(11, '跑鞋', 'shoe-coral', [
        category(111, '缓震跑鞋', 'shoe-coral'),
        category(112, '越野跑鞋', 'shoe-mint'),
      ]),
      category(12, '跑步装备', 'watch-blue', [
        category(121, '运动手表', 'watch-blue'),
        category(122, '跑步帽', 'cap-sun'),
      ]),
    ],
    '鸢江边的每一公里',
  ),
  category(
    2,
    '服饰',
    'tee-mint',
    [
      category(21, '上装', 'tee-mint', [
        category(211, '速干上衣', 'tee-mint'),
        category(212, '羊毛上衣', 'tee-violet'),
      ]),
      category(22, '配件', 'socks-mint', [
        category(221, '运动袜', 'socks-mint'),
        category(222, '运动毛巾', 'towel-sun'),
      ]),
    ],
    '出汗也干爽',
  ),
  category(
    3,
    '球类',
    'ball-sun',
    [
      category(31, '篮球', 'ball-sun', [
        category(311, '室外篮球', 'ball-sun'),
        category(312, '比赛用球', 'ball-coral'),
      ]),
    ],
    '缺人喊一声',
  ),
  category(
    4,
    '健身',
    'bells-blue',
    [
      category(41, '力量', 'bells-blue', [category(411, '哑铃', 'bells-blue')]),
      category(42, '有氧', 'rope-coral', [category(421, '跳绳', 'rope-coral')]),
    ],
    '在家也能练',
  ),
  category(
    5,
    '户外',
    'pack-violet',
    [
      category(51, '背包', 'pack-violet', [
        category(511, '徒步背包', 'pack-violet'),
        category(512, '越野背包', 'pack-coral'),
      ]),
      category(52, '补水', 'bottle-blue', [category(521, '运动水壶', 'bottle-blue')]),
    ],
    '去栖云山走走',
  ),
]

export const isWithin = (category: number, wanted: number | string) => String(category).startsWith(String(wanted))

export const brands = ['鸢江', '栖云', '白鹭', '东屿'].map((name, at) => ({ id: at + 1, name }))
