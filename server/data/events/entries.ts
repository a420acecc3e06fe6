import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { eventOf, events, signUpStateOf, type CityEvent, type Group, type Pack } from './events'
import { cancelOrder, isHeld, markOrderPaid, placeOrder, refundOrder, stateOf, type Order } from '../shop/orders'
import { people, personOf, sampleUsers } from '../people/people'
import type { Player } from '../people/players'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'
import { addWorkout, paceText } from '../training/workouts'

export interface Result {
  seconds: number
  kilometres: number
  kcal: number
  steps: number
  time: Date
  /** Whether the whole distance was covered and, on a route, enough of its check points were passed. */
  isFinished: boolean
}

/** A person's entry in an event. */
export interface Entry {
  id: number
  event: CityEvent
  person: number
  group: Group
  pack?: Pack
  /** Id of the delivery address, if the pack is sent by post. */
  address?: number
  order: Order
  /** The number on the bib. */
  number: string
  hasWithdrawn: boolean
  /** Whether the entrant has checked in at the start. */
  hasCheckedIn?: boolean
  /** Who runs: the user or a friend. Only set by the older sign-up pages. */
  player?: Player
  result?: Result
}

export interface Volunteer {
  id: number
  event: CityEvent
  person: number
  position: number
  state: 'asked' | 'taken' | 'refused'
}

export const entries = recordsOfPeople<Entry>()
export const signedUpVolunteers = recordsOfPeople<Volunteer>()

/** A person's entries, the newest first. */
export const entriesOf = (person: number) =>
  entries
    .filter(entry => entry.person === person)
    .sort((a, b) => b.order.created.getTime() - a.order.created.getTime() || b.id - a.id)

/**
 * A user's own entry in an event, or that of a player whom they entered. It may be unpaid, but not cancelled or
 * refunded.
 */
export const entryOf = (person: number, event: number, player?: Player) =>
  entriesOf(person).find(
    entry => entry.event.id === event && isHeld(entry.order) && runnerOf(entry) === runnerOf({ person, player }),
  )

/**
 * Returns the friend whom a user has entered. Undefined if the user runs: `player` is missing or has the user's
 * nickname.
 */
const runnerOf = ({ person, player }: Pick<Entry, 'person' | 'player'>) =>
  player && player.name !== personOf(person)?.nickname ? player : undefined

/** Whether a user has an entry that isn't waiting to be paid. */
export const isEntered = (person: number, event: number) => {
  const entry = entryOf(person, event)
  return !!entry && stateOf(entry.order) !== 'unpaid'
}

export const entrantCount = (event: CityEvent, group?: Group) => {
  const before = (group ? [group] : event.groups).reduce((sum, { entered }) => sum + entered, 0)
  return (
    before +
    entries.filter(entry => entry.event === event && (!group || entry.group === group) && isHeld(entry.order)).length
  )
}

interface Wanted {
  event: number
  group?: number
  pack?: number
  address?: number
  /** Who runs: the user or a friend. Only the older sign-up pages send this. */
  player?: Player
}

/**
 * Enters a person for an event. Their place is reserved even before they pay, and a free entry counts as paid at once.
 */
export function signUp(person: number, wanted: Wanted) {
  const event = eventOf(wanted.event)
  const state = signUpStateOf(event)
  if (state !== 'open') refuse(state === 'coming' ? '报名未开始' : '报名已结束')
  const choice = choiceIn(event, wanted)
  if (event.needsName && !personOf(person)?.identity?.isMatched) refuse('请先完成实名认证')

  // The new entry replaces an earlier one that isn't paid, and takes over its place if the group is the same.
  const earlier = entryOf(person, event.id, wanted.player)
  if (earlier && stateOf(earlier.order) !== 'unpaid') refuse('您已报名')
  const hasPlace = earlier?.group === choice.group
  if (!hasPlace && entrantCount(event, choice.group) >= choice.group.places) refuse('名额已满')
  if (earlier) cancelOrder(earlier.order)
  return addEntry({ person, event, player: wanted.player, ...choice })
}

/** Finds what a person has chosen for an event, and refuses an incomplete choice. Without a `group`, it is the first. */
function choiceIn({ groups }: CityEvent, { group: groupId, pack: packId, address }: Wanted) {
  const group = groupId ? groups.find(({ id }) => id === groupId) : groups[0]
  if (!group) refuse('请选择参赛组别')
  const pack = group.packs.find(({ id }) => id === packId)
  if (group.packs.length && !pack) refuse('请选择参赛物资包')
  if (pack?.isPosted && !address) refuse('请填写收货地址')
  return { group, pack, address }
}

function addEntry(known: Pick<Entry, 'person' | 'event' | 'group' | 'pack' | 'address' | 'player'>, created?: Date) {
  const { person, event, pack } = known
  const order = placeOrder({ person, title: event.title, yuan: pack?.yuan ?? 0, minutes: event.minutesToPay, created })
  const id = nextId(entries)
  const entry: Entry = { ...known, id, order, number: `A${1023 + id}`, hasWithdrawn: false }
  entries.push(entry)
  return entry
}

/** Withdraws a paid entry and refunds it, as long as the event allows that. Refuses unpaid entries. */
export function withdrawEntry(entry: Entry) {
  if (!canWithdraw(entry.event)) refuse('已过退赛时间')
  refundOrder(entry.order)
  entry.hasWithdrawn = true
}

export const canWithdraw = ({ withdrawal }: CityEvent) => !!withdrawal && withdrawal > new Date()

/** Stores a result, and a workout with it. If somebody runs again, their best finish is kept. */
export function finish(entry: Entry, { time = new Date(), ...result }: Omit<Result, 'time'> & { time?: Date }) {
  const { kilometres, seconds, kcal: calories } = result
  const pace = `${paceText(kilometres, seconds)}’’`
  const { person, event } = entry
  addWorkout({ person, title: event.title, kind: 2, kilometres, seconds, calories, pace, track: [], ended: time })
  const kept = entry.result
  if (!kept?.isFinished || (result.isFinished && seconds < kept.seconds)) entry.result = { time, ...result }
}

export function addVolunteer(person: number, recruitment: number, position: number) {
  const event = events.find(({ volunteers }) => volunteers?.id === recruitment) ?? refuse('招募不存在')
  const { until, positions } = event.volunteers!
  if (until <= new Date()) refuse('报名已结束')
  if (!positions.some(({ id }) => id === position)) refuse('请选择岗位')
  if (signedUpVolunteers.some(volunteer => volunteer.person === person && volunteer.event === event)) refuse('您已报名')
  signedUpVolunteers.push({ id: nextId(signedUpVolunteers), event, person, position, state: 'taken' })
}

export const isVolunteer = (person: number) =>
  signedUpVolunteers.some(volunteer => volunteer.person === person && volunteer.state === 'taken')

const { qing, zhe, man, mu, ye, gu } = sampleUsers

/** Adds a sample entry that was made some days ago. */
function addSampleEntry(person: number, id: number, days: number, isPaid = true, pack = 0) {
  const event = eventOf(id)
  const group = event.groups[0]!
  const entry = addEntry({ person, event, group, pack: group.packs[pack] }, days ? inDays(days, '20:15') : undefined)
  if (isPaid) markOrderPaid(entry.order, entry.order.created)
  return entry
}

addSampleEntry(zhe.id, 1, -12)
addSampleEntry(zhe.id, 6, -20)
addSampleEntry(man.id, 1, -9)
addSampleEntry(qing.id, 1, -8, true, 1)
addSampleEntry(qing.id, 8, -13)
addSampleEntry(qing.id, 9, -6)
finish(addSampleEntry(qing.id, 7, -50), {
  seconds: 3471,
  kilometres: 10.02,
  kcal: 584,
  steps: 11_460,
  isFinished: true,
  time: inDays(-38, '8:40'),
})
finish(addSampleEntry(zhe.id, 7, -52), {
  seconds: 2748,
  kilometres: 10.01,
  kcal: 686,
  steps: 9_870,
  isFinished: true,
  time: inDays(-41, '7:20'),
})
finish(addSampleEntry(man.id, 7, -49), {
  seconds: 3702,
  kilometres: 10.05,
  kcal: 521,
  steps: 11_902,
  isFinished: true,
  time: inDays(-36, '7:05'),
})
// Not paid yet.
addSampleEntry(qing.id, 5, 0, false)
for (const { id } of [mu, qing, ye]) addVolunteer(id, 101, 1)

/** Adds more finishers, so that the event's ranking has more than three rows. */
people.slice(20, 64).forEach(({ id }, at) => {
  const seconds = 2571 + at * 41 + ((at * 7) % 19)
  const kilometres = 10 + (at % 9) / 100
  finish(addSampleEntry(id, 7, -60 + (at % 15)), {
    seconds,
    kilometres,
    kcal: 560 + ((at * 13) % 140),
    steps: 9_600 + at * 53,
    isFinished: true,
    time: inDays(-58 + (at % 25), '7:10'),
  })
})

addSampleEntry(qing.id, 32, -2)

// For race days: the main sample user runs tomorrow's race, and has run last week's.
addSampleEntry(qing.id, 41, -9)
finish(addSampleEntry(qing.id, 42, -20), {
  seconds: 3318,
  kilometres: 10.02,
  kcal: 566,
  steps: 10_940,
  isFinished: true,
  time: inDays(-6, '8:57'),
})
addSampleEntry(man.id, 6, -18)
// This runner hasn't fetched his kit yet.
addSampleEntry(gu.id, 6, -9)
