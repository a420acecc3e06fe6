import { refuse } from '../../refusal'
import { dayOf, inDays, momentOf } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from './people'
import { addTransaction, spendPoints } from './points'

/** Points for the daily sign-in: on each of the first seven days in a row, and on every later day. */
export const POINTS_BY_DAY = [1, 2, 3, 4, 5, 6, 7, 10]
/** Points that it costs to make up for a missed daily sign-in. */
export const MAKE_UP_POINTS = 5

interface SignIn {
  person: number
  /** 2026-12-19 */
  day: string
  time: Date
}
const signIns = recordsOfPeople<SignIn>()

export const signInsOf = (person: number) => signIns.filter(signIn => signIn.person === person)

const isSigned = (person: number, day: string) => signInsOf(person).some(signIn => signIn.day === day)
export const isSignedToday = (person: number) => isSigned(person, dayOf(new Date()))

/** How many days in a row the user has signed in, up to today or, if they haven't yet today, up to yesterday. */
export function streakOf(person: number, until = isSignedToday(person) ? 0 : -1) {
  let days = 0
  while (isSigned(person, dayOf(inDays(until - days)))) days++
  return days
}

/** How many days in a row the user had signed in by a given day. */
export const streakUntil = (person: number, day: string) =>
  streakOf(person, Math.round((momentOf(`${day} 00:00`).getTime() - inDays(0).getTime()) / 86_400_000))

/** Points for one more sign-in after `days` days in a row. */
export const rewardAfter = (days: number) => POINTS_BY_DAY[Math.min(days, POINTS_BY_DAY.length - 1)]!

export function signIn(person: number) {
  if (isSignedToday(person)) refuse('今天已经签到了')
  addTransaction(person, 'points', rewardAfter(streakOf(person)), '每日签到')
  signIns.push({ person, day: dayOf(new Date()), time: new Date() })
}

export function makeUpSignIn(person: number, day: string) {
  if (isSigned(person, day)) refuse('这一天已经签到了')
  if (day >= dayOf(new Date())) refuse('还没有到这一天')
  if (day < dayOf(inDays(-30))) refuse('只能补签最近三十天')
  spendPoints(person, MAKE_UP_POINTS, `补签 ${day}`)
  signIns.push({ person, day, time: momentOf(`${day} 12:00`) })
}

for (const [person, days] of [
  [sampleUsers.qing, [1, 2, 3, 5, 6, 8, 9, 10, 11]],
  [sampleUsers.zhe, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]],
  [sampleUsers.man, [1, 2, 4, 7]],
  [sampleUsers.gu, [2, 3, 4, 5, 9, 11]],
  [sampleUsers.mu, [1, 5]],
  [sampleUsers.lu, [3, 6, 7]],
] as const)
  for (const ago of days)
    signIns.push({ person: person.id, day: dayOf(inDays(-ago)), time: inDays(-ago, `7:${10 + ago}`) })
