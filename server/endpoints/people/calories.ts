import { endpoints, paged, say, type Fields } from '../../api'
import { dateText } from '../../data/dates'
import {
  balanceOf,
  calorieExchanges,
  exchangeCalories,
  timesTakenToday,
  transactionsOf,
  type Unit,
} from '../../data/people/points'

/**
 * The changes of a user's balance of points or kilocalories: the amounts spent if `kind` is 2, otherwise those gained.
 */
const rowsOf = (person: number, unit: Unit, kind?: string) =>
  transactionsOf(person, unit).filter(({ amount }) => (kind === '2' ? amount < 0 : amount > 0))

const listOf = <Row>(rows: ReturnType<typeof rowsOf>, rowOf: (row: (typeof rows)[number]) => Row, fields: Fields) =>
  paged(rows.map(rowOf), fields)

export default endpoints({
  'GET /api/v1/Calories_brank/index': ({ user }) => ({
    score: balanceOf(user.id, 'points'),
    available_calories: balanceOf(user.id, 'kcal'),
    recharge: calorieExchanges.map(offer => ({
      id: offer.id,
      calories: offer.kcal,
      integral: offer.points,
      number: offer.daily,
      used: timesTakenToday(user.id, offer),
    })),
  }),
  'GET /api/v1/Calories_brank/exchange': ({ user, fields }) => {
    exchangeCalories(user.id, Number(fields.id))
    return say('兑换成功')
  },
  'GET /api/v1/Calories_brank/list': ({ user, fields }) =>
    listOf(
      rowsOf(user.id, 'kcal', fields.type),
      ({ title, time, amount }) => ({ title, create_time: dateText(time), calories: Math.abs(amount) }),
      fields,
    ),
  'GET /api/v1/my/Home/getIntegralList': ({ user, fields }) => ({
    score: balanceOf(user.id, 'points'),
    ...listOf(
      rowsOf(user.id, 'points', fields.status),
      ({ title, time, amount }) => ({ memo: title, createtime: dateText(time), score: Math.abs(amount) }),
      fields,
    ),
  }),
})
