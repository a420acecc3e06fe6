import { refuse } from '../../refusal'
import { dayOf, inDays } from '../dates'
import { exercises, trainings } from './exercises'
import { sampleUsers } from '../people/people'

interface Target {
  project_id: number
  /** Seconds if `isTimed`, otherwise the number of repetitions. */
  amount: number
  isTimed: boolean
}

/** Friends who train the same exercises for some days. */
export interface Room {
  id: number
  title: string
  /** Empty for an open room. */
  password: string
  /** Whether the targets are for each day, or for all days of the room together. */
  isDaily: boolean
  days: number
  start: Date
  cover: string
  targets: Target[]
  /** Ids of the members. The first one has created the room. */
  members: number[]
}

export const MAX_PEOPLE = 20
export const roomCovers = [
  'room-day-lift-ke-wide-1',
  'room-dawn-yoga-yue-wide-2',
  'hall-dusk-skip-man-wide-3',
  'track-spring-jump-zhe-wide-4',
]

const { qing, zhe, man, ye, yuan, yue, lu, ke, mu, he } = sampleUsers
const times = (project_id: number, amount: number): Target => ({ project_id, amount, isTimed: false })
const minutes = (project_id: number, amount: number): Target => ({ project_id, amount: amount * 60, isTimed: true })

export const rooms: Room[] = []

export function addRoom(room: Omit<Room, 'id'>) {
  const made = { ...room, id: 20618 + rooms.length }
  rooms.push(made)
  return made
}

const addSampleRoom = (
  title: string,
  days: number,
  ago: number,
  targets: Target[],
  members: { id: number }[],
  more = {},
) =>
  addRoom({
    ...{ title, days, targets, password: '', isDaily: true, start: inDays(-ago, '8:00') },
    ...{ cover: roomCovers[rooms.length % roomCovers.length]!, members: members.map(({ id }) => id), ...more },
  })

const morning = addSampleRoom(
  '晨练小分队',
  15,
  4,
  [times(1, 200), times(6, 30), minutes(2, 3)],
  [zhe, qing, man, ye, yue, lu],
)
addSampleRoom('江边跳绳', 30, 9, [times(1, 3000), times(6, 400)], [man, ke, he], { isDaily: false })
addSampleRoom('七班加油', 7, 2, [times(1, 100), times(2, 20)], [mu, yuan], { password: '135790' })
addSampleRoom('深蹲一百天', 30, 12, [times(6, 1000)], [ke, zhe, he, lu], { isDaily: false })
addSampleRoom('办公室动一动', 7, 1, [minutes(3, 2), times(4, 20)], [yue, yuan, ye])

for (const [at, { id: person }] of [zhe, man, ye, yue].entries())
  for (const { project_id, amount, isTimed } of morning.targets.slice(at % 2))
    trainings.push({
      ...{ person, project_id, title: titleOf(project_id), kcal: 24 + 9 * at },
      ...{ count: isTimed ? 60 : amount - 10 * at, seconds: isTimed ? amount : 120 },
      time: Math.floor(Date.now() / 1000),
      purpose: { kind: 'gym', id: String(morning.id) },
    })

export function titleOf(project_id: number) {
  return exercises.find(exercise => exercise.project_id === project_id)?.title ?? refuse('没有这个训练')
}

export const roomOf = (id?: string) => rooms.find(room => room.id === Number(id)) ?? refuse('健身房不存在')

export const endOf = ({ start, days }: Room) => new Date(start.getTime() + days * 86_400_000)
export const isOver = (room: Room) => endOf(room).getTime() <= Date.now()
export const openRooms = () => rooms.filter(room => !isOver(room))

/** Who has entered the password of a room. Each entry is a person's id and a room's id. */
const knownPasswords = new Set<string>()

export function enterRoom(person: number, room: Room, password = '') {
  if (room.members.includes(person)) refuse('你已经加入了这个健身房')
  if (room.password && room.password !== password) refuse('密码错误')
  checkPlaces(room)
  knownPasswords.add(`${person} ${room.id}`)
}

/** Refuses people who have opened a locked room by its address, without entering the password. */
export function requirePassword(person: number, room: Room) {
  if (room.password && !room.members.includes(person) && !knownPasswords.has(`${person} ${room.id}`))
    refuse('请先输入健身房密码')
}

function checkPlaces(room: Room) {
  if (isOver(room)) refuse('训练已经结束')
  if (room.members.length >= MAX_PEOPLE) refuse('健身房已满')
}

export function joinRoom(person: number, room: Room) {
  // Already joined: the app repeats its request if the reply gets lost.
  if (room.members.includes(person)) return
  requirePassword(person, room)
  checkPlaces(room)
  room.members.push(person)
}

export function leaveRoom(person: number, room: Room) {
  room.members = room.members.filter(member => member !== person)
}

const trainedIn = ({ id }: Room, person: number) =>
  trainings.filter(row => row.person === person && row.purpose.kind === 'gym' && row.purpose.id === String(id))

/** How much of a target somebody has reached: today, or since the room began. */
export function reachedAmount(room: Room, { project_id, isTimed }: Target, person: number) {
  const today = dayOf(new Date())
  return trainedIn(room, person)
    .filter(row => row.project_id === project_id && (!room.isDaily || dayOf(new Date(row.time * 1000)) === today))
    .reduce((sum, { seconds, count }) => sum + (isTimed ? seconds : count), 0)
}

export const burntIn = (room: Room, person: number) =>
  Math.round(trainedIn(room, person).reduce((sum, { kcal }) => sum + kcal, 0))
