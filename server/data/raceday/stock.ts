import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** Goods that a race needs. The id is the text of the code on their boxes. */
export interface Material {
  id: string
  category: string
  title: string
  specs: string
  unit: string
  /** How many are left in the warehouse. */
  left: number
}

/** Goods that a person took into the warehouse or out of it. */
export interface StockMovement {
  id: number
  material: Material
  person: number
  direction: 'in' | 'out'
  count: number
  remarks: string
  time: Date
  /**
   * Whether the movement was recorded automatically: for a runner who got a pack, or for a supply point's order. Staff
   * can't undo it.
   */
  isBound?: boolean
}

const material = (
  id: string,
  category: string,
  title: string,
  specs: string,
  unit: string,
  left: number,
): Material => ({
  id,
  category,
  title,
  specs,
  unit,
  left,
})

export const materials = [
  material('KIT', '选手物资', '参赛包', '号码布、别针、T恤', '个', 320),
  material('FINISH', '选手物资', '完赛包', '奖牌、毛巾、姜茶', '个', 300),
  material('W550', '补给', '饮用水', '550毫升 24瓶', '箱', 180),
  material('CUP', '补给', '纸杯', '200毫升 1000只', '箱', 46),
  material('BANANA', '补给', '香蕉', '每箱约90根', '箱', 38),
  material('SPRAY', '医疗', '冷却喷雾', '150毫升', '瓶', 120),
  material('CONE', '道路', '锥桶', '70厘米', '只', 260),
]

export const stockMovements = recordsOfPeople<StockMovement>({ outliveAccount: true })

export const materialOf = (id = '') => materials.find(material => material.id === id) ?? refuse('物资码无效')

const isOf = (person: number) => (movement: StockMovement) => movement.person === person && !movement.isBound

/** A person's stock movements, the newest first. Those that can't be undone are left out. */
export const stockMovementsOf = (person: number, direction: StockMovement['direction']) =>
  stockMovements
    .filter(isOf(person))
    .filter(movement => movement.direction === direction)
    .reverse()

let lastId = 0

/** Records goods that enter or leave the warehouse, and updates the stock. */
export function moveStock(
  person: number,
  {
    material,
    direction,
    count,
    remarks = '',
    time = new Date(),
    isBound,
  }: Pick<StockMovement, 'material' | 'direction' | 'count'> & Partial<StockMovement>,
) {
  if (!Number.isInteger(count) || count <= 0) refuse('请输入正确的数量')
  if (direction === 'out' && count > material.left) refuse(`库存不足，还剩${material.left}${material.unit}`)
  material.left += direction === 'in' ? count : -count
  const movement = { id: ++lastId, material, person, direction, count, remarks, time, isBound }
  stockMovements.push(movement)
  return movement
}

/** Removes a stock movement, and corrects the stock. */
export function undoStockMovement(person: number, id: number) {
  const at = stockMovements.findIndex(movement => movement.id === id && isOf(person)(movement))
  if (at < 0) refuse('记录不存在')
  const { material, direction, count } = stockMovements[at]!
  if (direction === 'in' && count > material.left) refuse('这批物资已经用掉，不能删除')
  material.left += direction === 'in' ? -count : count
  stockMovements.splice(at, 1)
}

const { qing, mu } = sampleUsers
for (const { id } of [qing, mu]) {
  moveStock(id, { material: materialOf('W550'), direction: 'in', count: 40, time: minutesAfter(new Date(), -190) })
  moveStock(id, { material: materialOf('CUP'), direction: 'out', count: 4, time: minutesAfter(new Date(), -165) })
}
