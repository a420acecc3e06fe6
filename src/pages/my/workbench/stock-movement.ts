/** Goods that went into the race's warehouse or out of it. */
export interface StockMovement {
  id: number
  category_name: string
  material_name: string
  specs: string
  number: number | string
  unit: string
  createtime: string
}
