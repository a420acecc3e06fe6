import { endpoints, refuse, say, type Fields } from '../../api'
import { timeText } from '../../data/dates'
import { faultOf, nameAndBibOf, serveRunner, runnerByCode } from '../../data/raceday/runners'
import { dutyAt } from '../../data/raceday/staff'
import {
  moveStock,
  stockMovementsOf,
  materialOf,
  undoStockMovement,
  type StockMovement,
  type Material,
} from '../../data/raceday/stock'

const shownIn = ({ match_id: match, type, code }: Fields) => ({ match, type, code })

const materialRecord = ({ category, title, specs, unit }: Material) => ({
  category_name: category,
  title,
  specs,
  unit,
})

const movementRecord = ({ id, material, count, time }: StockMovement) => {
  const { title: material_name, ...known } = materialRecord(material)
  return { id, ...known, material_name, number: count, createtime: timeText(time) }
}

const directionOf = (type?: string): StockMovement['direction'] => (type === '2' ? 'out' : 'in')

/** Handing out packs to runners, and recording what enters and leaves the warehouse. */
export default endpoints({
  'POST /addons/match/player/checkPlayerAuth': ({ user, fields }) => {
    dutyAt(user.id, fields.match_id)
    const runner = runnerByCode(shownIn(fields))
    const fault = faultOf(runner, 'kit')
    return fault ? refuse(`${nameAndBibOf(runner)}：${fault}`) : say(`${nameAndBibOf(runner)}：可以领取参赛包`)
  },
  'POST /addons/match/material/materialAdd': ({ user, fields }) =>
    say(`${serveRunner(user.id, shownIn(fields), 'kit')}：参赛包领取成功`),
  'POST /addons/match/material/completeAdd': ({ user, fields }) =>
    say(`${serveRunner(user.id, shownIn(fields), 'finisher')}：完赛包领取成功`),

  'GET /addons/match/material_stock/materialListInfo': ({ fields }) =>
    say('物资查询成功', materialRecord(materialOf(fields.id))),
  'POST /addons/match/material_stock/materialStock': ({ user, fields }) => {
    const { id, type, number, remarks } = fields
    const direction = directionOf(type)
    moveStock(user.id, { material: materialOf(id), direction, count: Number(number), remarks })
    return say(direction === 'in' ? '入库成功' : '出库成功')
  },
  'GET /addons/match/material_stock/materialStockList': ({ user, fields }) => ({
    rows: stockMovementsOf(user.id, directionOf(fields.type)).map(movementRecord),
  }),
  'GET /addons/match/material_stock/materialStockDel': ({ user, fields }) => {
    undoStockMovement(user.id, Number(fields.id))
    return say('删除成功')
  },
})
