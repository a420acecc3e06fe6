import { metresBetween, placeOf, type Place } from '../../map/ground'
import { refuse } from '../../refusal'
import { dayOf, minutesAfter, momentOf } from '../dates'
import { recordsOfPeople } from '../records'
import { signedUpVolunteers } from '../events/entries'
import { eventOf, type CityEvent } from '../events/events'
import { sampleUsers } from '../people/people'
import { raceOf, races, stageOf } from './races'

/**
 * The classes of race staff, with their numbers at the endpoints. The workbench offers different tools to each class.
 */
export const staffClasses = { marshal: 1, referee: 2, medic: 3, volunteer: 4, goods: 5 }

/** Where staff work during a race. */
export interface DutyPost {
  id: number
  title: string
  /**
   * A movable post has no place until its staff's phone sends a position. With such posts, people can try the app far
   * from any course.
   */
  place?: Place
  /** Staff within this distance (m) are at the post. */
  scope: number
}

/** A time during which staff are away from their post. */
export interface Leave {
  from: Date
  to: Date
  reason: string
  images: string[]
}

/** Somebody's work at one race. */
export interface Duty {
  id: number
  event: CityEvent
  person: number
  class: keyof typeof staffClasses
  team: string
  post: DutyPost
  /** When the person arrived at the post. `photo` is the proof. */
  arrived?: Date
  photo?: string
  /** Whether staff have to send a photo when they arrive. */
  needsPhoto: boolean
  /** The last place that the person's phone has sent. */
  seen?: Place
  leaves: Leave[]
}

const duties = recordsOfPeople<Duty>({ outliveAccount: true })
let lastPost = 0

export const newDutyPost = (title: string, place?: Place, scope = 200): DutyPost => ({
  id: ++lastPost,
  title,
  place,
  scope,
})

function addDuty(person: number, event: CityEvent, known: Pick<Duty, 'class' | 'team' | 'post'> & Partial<Duty>) {
  const duty: Duty = { id: duties.length + 1, event, person, needsPhoto: false, leaves: [], ...known }
  duties.push(duty)
  return duty
}

/** Gives accepted volunteers a duty at their races. */
function engageVolunteers(person: number) {
  for (const { event, position, state } of signedUpVolunteers.filter(volunteer => volunteer.person === person)) {
    const race = raceOf(event)
    if (state !== 'taken' || !race || duties.some(duty => duty.person === person && duty.event === event)) continue
    const team = event.volunteers?.positions.find(({ id }) => id === position)?.title ?? '志愿者'
    const { title, at } = race.places.helpers
    addDuty(person, event, { class: 'volunteer', team, post: newDutyPost(title, placeOf(at)) })
  }
}

/**
 * Staff stay on duty this long after a race: some runners may still be on the course, and there is much to clear away.
 */
const CLEARING_HOURS = 6

export const needsStaff = (event: CityEvent) =>
  stageOf(event) !== 'over' || minutesAfter(event.end, CLEARING_HOURS * 60) > new Date()

/** A person's duties at all races that need staff, by the start of the race. */
export function dutiesOf(person: number) {
  engageVolunteers(person)
  return duties
    .filter(duty => duty.person === person && needsStaff(duty.event))
    .sort((a, b) => Number(a.event.start) - Number(b.event.start))
}

/** A person's duty at a race or, without `event`, at their first one. */
export const dutyAt = (person: number, event?: number | string) =>
  dutiesOf(person).find(duty => !event || duty.event.id === Number(event)) ?? refuse('您不是本场工作人员')

export const staffAt = (event: CityEvent) => duties.filter(duty => duty.event === event)

/** Reads the place that a phone has sent; undefined if it has sent none. */
export function placeIn({ lng, lat }: Partial<Record<'lng' | 'lat', string>>): Place | undefined {
  const place: Place = [Number(lng), Number(lat)]
  return lng && lat && place.every(Number.isFinite) ? place : undefined
}

/** Stores where staff are. A movable post follows them until they have arrived. */
export function updateStaffPlace(duty: Duty, here?: Place) {
  if (!here) return
  duty.seen = here
  if (duty.arrived || !movablePosts.has(duty.post)) return
  if (!isWithinPost(duty.post, here)) duty.post.place = here
}

export const isWithinPost = ({ place, scope }: DutyPost, here?: Place) =>
  !!place && !!here && metresBetween(place, here) <= scope

export const isAway = ({ leaves }: Duty, now = new Date()) => leaves.some(({ from, to }) => from <= now && now < to)

/** Whether staff are at their post. */
export const presenceOf = (duty: Duty) => (isAway(duty) ? 'away' : duty.arrived ? 'there' : 'missing')

export function arrive(duty: Duty, photo = '') {
  if (duty.arrived) refuse('您已签到')
  if (!isWithinPost(duty.post, duty.seen)) refuse('您不在签到范围内')
  if (duty.needsPhoto && !photo) refuse('请拍摄到岗照片')
  Object.assign(duty, { arrived: new Date(), photo })
}

/** Adds a leave from the post. Its times, such as 14:30, are of today. */
export function addLeave(duty: Duty, { from, to, ...why }: Omit<Leave, 'from' | 'to'> & Record<'from' | 'to', string>) {
  const at = (clock: string) => momentOf(`${dayOf(new Date())} ${clock}`)
  if (!(at(from) < at(to))) refuse('结束时间要晚于开始时间')
  duty.leaves.push({ from: at(from), to: at(to), ...why })
}

const { qing, mu, yue, ke, lu, zhou } = sampleUsers
const [today, sunday] = [eventOf(6), eventOf(1)]
/** Posts without a fixed place. Each is put where its person is. */
const movablePosts = new Set<DutyPost>()
function newMovablePost(title: string) {
  const post = newDutyPost(title)
  movablePosts.add(post)
  return post
}

addDuty(qing.id, today, { class: 'goods', team: '物资组', post: newMovablePost('3号水站') })
addDuty(mu.id, today, { class: 'goods', team: '补给组', post: newMovablePost('望潮桥补给站') })
addDuty(yue.id, today, { class: 'marshal', team: '赛道组', post: newMovablePost('文津桥路口'), needsPhoto: true })
addDuty(ke.id, today, { class: 'referee', team: '裁判组', post: newMovablePost('终点裁判台') })
addDuty(lu.id, today, { class: 'medic', team: '医疗组', post: newMovablePost('2号医疗点'), seen: placeOf([0, 0]) })
// This doctor is on the course already.
addDuty(zhou.id, today, {
  class: 'medic',
  team: '医疗组',
  post: newDutyPost('5号医疗点', placeOf([6900, 700])),
  arrived: minutesAfter(new Date(), -60),
  seen: placeOf([6900, 700]),
})
// Every race has a doctor.
for (const { event, places } of races.filter(({ event }) => event !== today))
  addDuty(zhou.id, event, {
    class: 'medic',
    team: '医疗组',
    post: newDutyPost('终点医疗点', placeOf(places.finish.at)),
  })
addDuty(yue.id, sunday, { class: 'marshal', team: '赛道组', post: newDutyPost('望潮桥南路口', placeOf([-30, -260])) })
