import { minutesAfter } from '../dates'
import { events, type CityEvent } from './events'
import { people, sampleUsers, type Person } from '../people/people'

/** A remark about a match, or an answer to another remark. */
export interface Remark {
  id: number
  event: CityEvent
  person: number
  text: string
  time: Date
  likes: Set<number>
  answers?: Remark
}

export const remarks: Remark[] = []

/** Ids of the people who like a match. */
export const likersOf = (event: CityEvent) => {
  const fans = fansByEvent.get(event) ?? new Set<number>()
  fansByEvent.set(event, fans)
  return fans
}
const fansByEvent = new Map<CityEvent, Set<number>>()

/** Adds a like, or removes it. Returns whether the person likes it now. */
export function toggleLike(likes: Set<number>, person: number) {
  const isLiked = !likes.delete(person)
  if (isLiked) likes.add(person)
  return isLiked
}

let lastId = 0

export function addRemark(event: CityEvent, person: number, text: string, answers?: Remark, time = new Date()) {
  const said: Remark = { id: ++lastId, event, person, text, time, likes: new Set(), answers }
  remarks.push(said)
  return said
}

export const threadStart = (said: Remark): Remark => (said.answers ? threadStart(said.answers) : said)

/** Deletes a remark, its answers, and all answers to those. */
export function removeRemark(said: Remark) {
  for (const answer of remarks.filter(({ answers }) => answers === said)) removeRemark(answer)
  remarks.splice(remarks.indexOf(said), 1)
}

const { zhe, man, ye, yuan, gu, zhou, lu, ke, mu } = sampleUsers

/** By event id: sample remarks. Those that begin with "↳" answer the one before. */
const SAMPLE_REMARKS: Partial<Record<number, [person: Person, text: string][]>> = {
  1: [
    [gu, '七点半起跑，五点半得起床。骑行的人表示理解。'],
    [mu, '十五公里处有热姜茶，别错过。'],
    [man, '↳ 去年那杯姜茶救了我。'],
    [mu, '↳ 今年多煮两锅。'],
    [zhe, '配速五分整的兔子是我，想跟的在B区集合。'],
    [lu, '↳ 我跟到十公里就算赢。'],
  ],
  2: [
    [ye, '湖西那段没有路灯，头灯记得充电。'],
    [zhou, '我走一圈行不行？'],
    [ye, '↳ 行，关门时间两个小时。'],
  ],
  4: [[gu, '第十八公里有侧风，抓稳车把。']],
  5: [
    [ke, '还缺一个中锋，会抢板就行。'],
    [yuan, '↳ 会跳绳算不算？'],
  ],
}

for (const event of events.filter(({ kind }) => kind === 'match')) {
  const likers = people.slice(1, 12 + ((event.id * 47) % 120))
  for (const { id } of likers) likersOf(event).add(id)
  if (event.id === 2) likersOf(event).add(sampleUsers.qing.id)
  let before: Remark | undefined
  SAMPLE_REMARKS[event.id]?.forEach(([person, text], at, { length }) => {
    const time = minutesAfter(new Date(), -(length - at) * 193)
    before = addRemark(event, person.id, text.replace('↳ ', ''), text.startsWith('↳') ? before : undefined, time)
    for (const { id } of likers.slice(0, (event.id + at * 3) % 9)) before.likes.add(id)
  })
}
