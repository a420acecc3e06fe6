import { refuse } from '../../refusal'
import { wantsNotice, people, sampleUsers } from './people'

export interface Follow {
  id: number
  user: number
  /** Id of the user who is followed. */
  follows: number
  /** Whether the followed user has seen this new follower, or doesn't want to be told about new followers. */
  isSeen: boolean
}

let lastId = 0

/** Who follows whom, the newest last. */
export const follows: Follow[] = []

/** Who has blocked whom. */
export const blocks: { user: number; blocks: number }[] = []

export const isFollowing = (user: number, other: number) =>
  follows.some(follow => follow.user === user && follow.follows === other)

export const hasBlocked = (user: number, other: number) =>
  blocks.some(block => block.user === user && block.blocks === other)

/** Whether one of two people has blocked the other. Then neither of them sees or hears anything of the other. */
export const hasBlockBetween = (one: number, other: number) => hasBlocked(one, other) || hasBlocked(other, one)

export function refuseIfBlocked(user: number, other: number) {
  if (hasBlocked(other, user)) refuse('对方已将你拉黑')
  if (hasBlocked(user, other)) refuse('你已将对方拉黑')
}

export function block(user: number, other: number) {
  if (!hasBlocked(user, other)) blocks.push({ user, blocks: other })
  unfollow(({ user: one, follows }) => [one, follows].every(id => [user, other].includes(id)))
}

export function follow(user: number, other: number) {
  refuseIfBlocked(user, other)
  if (user === other || isFollowing(user, other)) return
  follows.push({ id: ++lastId, user, follows: other, isSeen: !wantsNotice(other, 'isaddfans') })
}

export function unfollow(isEnded: (follow: Follow) => boolean) {
  for (const follow of follows.filter(isEnded)) follows.splice(follows.indexOf(follow), 1)
}

export const newFollowersOf = (person: number) => follows.filter(({ follows, isSeen }) => follows === person && !isSeen)
export const markFollowersSeen = (person: number) => newFollowersOf(person).forEach(follow => (follow.isSeen = true))

const { qing } = sampleUsers
const others = people.filter(person => person !== qing)

// Lists show the latest follows first. So the best-known people are added last.
for (const { id } of [...others.slice(1, 7), ...others.slice(40, 120)].reverse()) follow(qing.id, id)
for (const { id } of others.slice(0, 132).reverse()) follow(id, qing.id)
for (const person of Object.values(sampleUsers)) {
  if (person !== qing) for (const { id } of others.slice(0, person.followers)) follow(id, person.id)
}
// All followers have been seen, except for the latest two of the main sample user.
const latest = newFollowersOf(qing.id).slice(-2)
for (const each of follows) each.isSeen = !latest.includes(each)
