import { remarks as matchRemarks, removeRemark } from '../events/match-comments'
import { ownedLists } from '../records'
import { shopPosts } from '../shop/shop-posts'
import { rooms } from '../training/rooms'
import { withdrawFromChallenges, challenges } from './challenges'
import { appoint, cancelMeeting, communities, removeMember, type Community, type Member } from './communities'
import { blocks, follows } from './follows'
import { messages } from './messages'
import { interactions, notices } from './notices'
import { people, type Person } from './people'
import { posts } from './posts'

function removeRows<Row>(rows: Row[], isGone: (row: Row) => boolean) {
  for (const row of rows.filter(isGone)) rows.splice(rows.indexOf(row), 1)
}

/** `forget` removes a person's rows, `pass` gives them to another person. The `fields` contain ids of people. */
const recordsOf = <Row extends object>(rows: Row[], ...fields: (keyof Row)[]) => ({
  forget: (id: number) => removeRows(rows, row => fields.some(field => row[field] === id)),
  pass(from: number, to: number) {
    for (const row of rows) for (const field of fields) if (row[field] === from) Object.assign(row, { [field]: to })
  },
})
const ofPerson = (...all: { person: number }[][]) => all.map(rows => recordsOf(rows, 'person'))

/** Posts, and records that are about two people. All of them are deleted with an account. */
const sharedRecords = [
  recordsOf(follows, 'user', 'follows'),
  recordsOf(blocks, 'user', 'blocks'),
  recordsOf(messages, 'from', 'to'),
  recordsOf(notices, 'person', 'from'),
  recordsOf(interactions, 'person', 'from'),
  recordsOf(posts, 'user'),
]

const allLikes = () => [...posts, ...shopPosts].flatMap(said => [said, ...said.comments].map(({ likes }) => likes))

/** Deletes an account. */
export function deleteAccount({ id }: Person) {
  const isMine = ({ person }: { person: number }) => person === id
  removeRows(people, person => person.id === id)
  withdrawFromChallenges(id)
  for (const { rows, outliveAccount } of ownedLists) if (!outliveAccount) removeRows(rows, isMine)
  for (const { forget } of sharedRecords) forget(id)

  for (const post of posts) {
    const threads = post.comments.filter(({ user }) => user === id).map(comment => comment.id)
    removeRows(
      post.comments,
      ({ user, answers, thread = 0 }) => [user, answers].includes(id) || threads.includes(thread),
    )
  }
  for (const post of shopPosts) removeRows(post.comments, isMine)
  for (const likes of allLikes()) likes.delete(id)
  for (const remark of matchRemarks.filter(isMine)) if (matchRemarks.includes(remark)) removeRemark(remark)

  for (const challenge of challenges) if (challenge.opponent?.person === id) challenge.opponent = undefined
  for (const community of communities) leaveCommunity(community, id)
  for (const { members } of rooms) removeRows(members, member => member === id)
}

/**
 * Cancels the meetings that a member has organised, and removes the member. If nobody leads the community then, the
 * next in rank becomes its president.
 */
function leaveCommunity(community: Community, id: number) {
  for (const meeting of community.planned.filter(({ organiser }) => organiser === id))
    cancelMeeting(community, meeting, id)
  removeMember(community, id)
  const next = community.members.toSorted((a, b) => b.role - a.role)[0]
  if (next && next.role < 2) appoint(community, next)
}

/** Remarks about matches, and records that are part of others, such as comments on posts. */
const innerRecords = () => [
  ...posts.map(post => recordsOf(post.comments, 'user', 'answers')),
  ...communities.map(({ planned }) => recordsOf(planned, 'organiser')),
  ...ofPerson(
    matchRemarks,
    ...shopPosts.map(post => post.comments),
    challenges.flatMap(({ opponent }) => opponent ?? []),
    notices.flatMap(({ request }) => request ?? []),
  ),
]

/** The ids of those who take part, for each meeting of a community and each room. */
const allGuests = () => [
  ...communities.flatMap(({ planned }) => planned.map(({ people }) => people)),
  ...rooms.map(({ members }) => members),
]

/** Merges two accounts of one person: everything that belongs to the first goes to the second. */
export function mergeAccounts(from: Person, into: Person) {
  const owned = ofPerson(...ownedLists.map(({ rows }) => rows))
  for (const { pass } of [...owned, ...sharedRecords, ...innerRecords()]) pass(from.id, into.id)
  removeDoubleFollows()
  for (const likes of allLikes()) if (likes.delete(from.id)) likes.add(into.id)
  for (const guests of allGuests()) passPlace(guests, from, into)
  for (const { members } of communities) passMembership(members, from, into)

  into.third = { ...from.third, ...into.third }
  into.email ||= from.email
  into.identity ??= from.identity
  into.entrant ??= from.entrant
  deleteAccount(from)
}

/** After a merge, a person may follow the same account twice, or themselves. */
const removeDoubleFollows = () =>
  removeRows(follows, follow => {
    const isSame = (other: typeof follow) => other.user === follow.user && other.follows === follow.follows
    return follow.user === follow.follows || follows.find(isSame) !== follow
  })

function passPlace(ids: number[], from: Person, into: Person) {
  const at = ids.indexOf(from.id)
  if (at >= 0 && !ids.includes(into.id)) ids[at] = into.id
}

/** If both accounts are members, the second gets the higher role of the two. */
function passMembership(members: Member[], from: Person, into: Person) {
  const memberOf = ({ id }: Person) => members.find(({ person }) => person === id)
  const [former, present] = [memberOf(from), memberOf(into)]
  if (!former) return
  if (!present) former.person = into.id
  else if (former.role > present.role) present.role = former.role
}
