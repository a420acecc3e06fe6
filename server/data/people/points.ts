import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { recordsOfPeople } from '../records'
import { effortsOf } from '../training/efforts'
import { sampleUsers } from './people'

/** People burn kilocalories, exchange them for points, and spend the points in the shop and at venues. */
export type Unit = 'kcal' | 'points'

export interface Transaction {
  person: number
  unit: Unit
  /** Negative if the amount was spent. */
  amount: number
  title: string
  time: Date
  /** Id of the sports meeting at which the points were earned. */
  event?: number
}

const transactions = recordsOfPeople<Transaction>()

export function addTransaction(
  person: number,
  unit: Unit,
  amount: number,
  title: string,
  time = new Date(),
  event?: number,
) {
  if (amount) transactions.push({ person, unit, amount, title, time, event })
}

/** The points that a person has earned at sports meetings. Without `person`, those of everybody. */
export const earnedAtMeetings = (person?: number) =>
  transactions.filter(transaction => transaction.event && (person === undefined || transaction.person === person))

/**
 * All transactions of a person, the newest first. Burnt kilocalories aren't stored as transactions, but added here.
 * They are rounded for each workout, so that the rows add up to the balance.
 */
export function transactionsOf(person: number, unit: Unit): Transaction[] {
  const earned =
    unit === 'kcal'
      ? effortsOf(person).map(({ kcal, title, time }) => ({ person, unit, amount: Math.round(kcal), title, time }))
      : []
  return [
    ...transactions.filter(transaction => transaction.person === person && transaction.unit === unit),
    ...earned,
  ].sort((a, b) => b.time.getTime() - a.time.getTime())
}

export const balanceOf = (person: number, unit: Unit) =>
  transactionsOf(person, unit).reduce((sum, { amount }) => sum + amount, 0)

/**
 * What the calorie bank offers: points in exchange for kilocalories. `daily` is how often a day a person may take the
 * offer; 0 means without limit.
 */
export const calorieExchanges = [
  { id: 1, kcal: 1000, points: 1, daily: 0 },
  { id: 2, kcal: 3000, points: 3, daily: 3 },
  { id: 3, kcal: 5000, points: 6, daily: 2 },
  { id: 4, kcal: 10_000, points: 13, daily: 1 },
]
export type CalorieExchange = (typeof calorieExchanges)[number]

const titleOf = ({ kcal, points }: CalorieExchange) => `${kcal}千卡兑换${points}积分`

export const timesTakenToday = (person: number, offer: CalorieExchange) =>
  transactions.filter(
    ({ person: whose, unit, title, time }) =>
      whose === person && unit === 'points' && title === titleOf(offer) && time >= inDays(0),
  ).length

export function exchangeCalories(person: number, id: number) {
  const offer = calorieExchanges.find(offer => offer.id === id) ?? refuse('兑换项目不存在')
  if (offer.daily && timesTakenToday(person, offer) >= offer.daily) refuse('今日兑换次数已用完')
  if (balanceOf(person, 'kcal') < offer.kcal) refuse('卡路里不足，无法兑换')
  addTransaction(person, 'kcal', -offer.kcal, titleOf(offer))
  addTransaction(person, 'points', offer.points, titleOf(offer))
}

export function spendPoints(person: number, amount: number, title: string) {
  if (balanceOf(person, 'points') < amount) refuse('积分不足')
  addTransaction(person, 'points', -amount, title)
}

const { qing, zhe, man } = sampleUsers
addTransaction(qing.id, 'points', 2000, '年度运动达人', inDays(-81, '10:00'))
addTransaction(qing.id, 'points', 500, '完赛奖励：秋日江岸线上10公里', inDays(-38, '9:12'))
addTransaction(qing.id, 'points', 600, '连续打卡30天', inDays(-33, '7:02'))
addTransaction(qing.id, 'points', -120, '兑换：计数跳绳', inDays(-20, '20:41'))
addTransaction(qing.id, 'points', 300, '邀请好友加入', inDays(-16, '12:20'))
exchangeOnce(qing.id, 4, -9, '21:15')
addTransaction(qing.id, 'points', 200, '积分抽奖', inDays(-6, '12:01'))
exchangeOnce(qing.id, 2, -2, '20:08')
addTransaction(zhe.id, 'points', 4200, '年度运动达人', inDays(-81, '10:00'))
addTransaction(man.id, 'points', 3100, '年度运动达人', inDays(-81, '10:00'))

function exchangeOnce(person: number, id: number, days: number, time: string) {
  const offer = calorieExchanges.find(offer => offer.id === id)!
  addTransaction(person, 'kcal', -offer.kcal, titleOf(offer), inDays(days, time))
  addTransaction(person, 'points', offer.points, titleOf(offer), inDays(days, time))
}
