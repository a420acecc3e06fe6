import { refuse } from '../../refusal'
import { minutesAfter } from '../dates'
import { eventOf, type CityEvent } from '../events/events'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'
import { dutyAt } from './staff'
import { moveStock, materialOf, type StockMovement, type Material } from './stock'

/** One kind of goods at a supply point. */
export interface Supply {
  id: number
  site: SupplyPoint
  material: Material
  left: number
}

/** Where runners get water and food. */
export interface SupplyPoint {
  id: number
  event: CityEvent
  title: string
  supplies: Supply[]
}

/** Goods that a supply point has used up. */
export interface SupplyUse {
  id: number
  supply: Supply
  person: number
  count: number
  remarks: string
  time: Date
  isRevoked: boolean
}

/** A supply point's order for more goods from the warehouse. */
export interface SupplyOrder {
  id: number
  supply: Supply
  person: number
  count: number
  remarks: string
  time: Date
  state: 'asked' | 'granted' | 'refused' | 'revoked' | 'received' | 'returned'
}

export const supplyPoints: SupplyPoint[] = []
const uses = recordsOfPeople<SupplyUse>({ outliveAccount: true })
const orders = recordsOfPeople<SupplyOrder>({ outliveAccount: true })

const isAt = (event: CityEvent) => (row: { supply: Supply }) => row.supply.site.event === event

/**
 * What all supply points of a race have used up, the newest first. Staff see each other's reports, as they take turns.
 */
export const usedSuppliesAt = (event: CityEvent) => uses.filter(isAt(event)).reverse()

export function ordersAt(event: CityEvent) {
  orders.forEach(decide)
  return orders.filter(isAt(event)).reverse()
}

export const supplyOf = (id?: string) =>
  supplyPoints.flatMap(({ supplies }) => supplies).find(supply => supply.id === Number(id)) ?? refuse('请选择物资')

/** Finds an order or a report of used goods. All of the race's goods team may change it, as they take turns. */
function rowOf<Row extends { id: number; supply: Supply }>(rows: Row[], person: number, id: number) {
  const row = rows.find(row => row.id === id) ?? refuse('记录不存在')
  return isOnGoodsTeam(person, row.supply.site.event) ? row : refuse('只有物资组可以管理补给')
}
export const isOnGoodsTeam = (person: number, event: CityEvent) => dutyAt(person, event.id).class === 'goods'

function parseCount(text: string) {
  const count = Number(text)
  return text && Number.isInteger(count) && count > 0 ? count : refuse('请输入正确的数量')
}

interface Wanted {
  person: number
  supply: Supply
  count: string
  remarks?: string
  time?: Date
}

export function reportSupplyUse({ supply, count: text, person, remarks = '', time = new Date() }: Wanted) {
  const count = parseCount(text)
  if (count > supply.left) refuse(`${supply.site.title}只剩${supply.left}${supply.material.unit}`)
  supply.left -= count
  uses.push({ id: nextId(uses), supply, person, count, remarks, time, isRevoked: false })
}

const REVOCABLE_MINUTES = 5

export function revokeUse(person: number, id: number) {
  const row = rowOf(uses, person, id)
  if (row.isRevoked) refuse('这条上报已经撤销')
  if (minutesAfter(row.time, REVOCABLE_MINUTES) < new Date()) refuse('超过5分钟，不能撤销')
  row.isRevoked = true
  row.supply.left += row.count
}

export const orderSupplies = ({ supply, count, person, remarks = '', time = new Date() }: Wanted) =>
  void orders.push({ id: nextId(orders), supply, person, count: parseCount(count), remarks, time, state: 'asked' })

/** Person id for stock movements that the warehouse records by itself. No person has this id. */
const WAREHOUSE_PERSON_ID = 0
const moveWarehouseStock = ({ supply, count }: SupplyOrder, direction: StockMovement['direction']) =>
  moveStock(WAREHOUSE_PERSON_ID, {
    material: supply.material,
    direction,
    count,
    remarks: supply.site.title,
    isBound: true,
  })

/** Decides about an order after a minute: the warehouse sends all of the goods, or refuses if it has too few. */
function decide(order: SupplyOrder) {
  if (order.state !== 'asked' || minutesAfter(order.time, 1) > new Date()) return
  const isEnough = order.supply.material.left >= order.count
  if (isEnough) moveWarehouseStock(order, 'out')
  order.state = isEnough ? 'granted' : 'refused'
}

export function revokeOrder(person: number, id: number) {
  const order = rowOf(orders, person, id)
  decide(order)
  if (order.state !== 'asked') refuse('申请已经处理，不能撤销')
  order.state = 'revoked'
}

/** Ends an order whose goods have arrived. The supply point keeps them, or sends them back to the warehouse. */
export function receiveSupplies(person: number, id: number, isTaken: boolean) {
  const order = rowOf(orders, person, id)
  decide(order)
  if (order.state !== 'granted') refuse('这批物资已经处理过了')
  if (isTaken) order.supply.left += order.count
  else moveWarehouseStock(order, 'in')
  order.state = isTaken ? 'received' : 'returned'
}

let lastSupply = 0
function site(event: CityEvent, title: string, goods: Record<string, number>) {
  const site: SupplyPoint = { id: supplyPoints.length + 1, event, title, supplies: [] }
  site.supplies = Object.entries(goods).map(([id, left]) => ({
    id: ++lastSupply,
    site,
    material: materialOf(id),
    left,
  }))
  supplyPoints.push(site)
  return site
}

const today = eventOf(6)
const bridge = site(today, '望潮桥补给站', { W550: 24, CUP: 6, BANANA: 9, SPRAY: 12 })
site(today, '3号水站', { W550: 30, CUP: 8, SPRAY: 6 })
site(eventOf(1), '文津桥补给站', { W550: 60, CUP: 12, BANANA: 20 })

const { mu, qing } = sampleUsers
const [water, cups, bananas] = bridge.supplies as [Supply, Supply, Supply]
const ago = (minutes: number) => minutesAfter(new Date(), -minutes)
reportSupplyUse({ person: qing.id, supply: cups, count: '1', time: ago(95) })
reportSupplyUse({ person: mu.id, supply: water, count: '6', time: ago(52) })
reportSupplyUse({ person: mu.id, supply: bananas, count: '2', time: ago(2) })
orderSupplies({ person: mu.id, supply: cups, count: '80', time: ago(70) })
orderSupplies({ person: qing.id, supply: water, count: '10', time: ago(64) })
receiveSupplies(qing.id, 2, true)
orderSupplies({ person: mu.id, supply: bananas, count: '6', time: ago(12) })
