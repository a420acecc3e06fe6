export interface Goods {
  id: number
  title: string
  /** In yuan. */
  price: number
  was: number
  sold: number
  stock: number
  photo: string
}

/** What the city's sports shop sells. */
export const goods: Goods[] = [
  { id: 1, title: '鸢江缓震跑鞋', price: 429, was: 569, sold: 1260, stock: 86, photo: 'goods-sneaker-coral' },
  { id: 2, title: '速干运动上衣', price: 129, was: 169, sold: 2315, stock: 240, photo: 'goods-t-shirt-mint' },
  { id: 3, title: '七号训练篮球', price: 139, was: 159, sold: 842, stock: 120, photo: 'goods-basketball-sun' },
  { id: 4, title: '轻量徒步背包 18L', price: 259, was: 329, sold: 417, stock: 52, photo: 'goods-backpack-violet' },
  { id: 5, title: '可调重哑铃一对', price: 399, was: 499, sold: 305, stock: 34, photo: 'goods-barbell-blue' },
  { id: 6, title: '计数跳绳', price: 59, was: 79, sold: 3921, stock: 500, photo: 'goods-lasso-coral' },
]
