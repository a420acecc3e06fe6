import { entries, helpers } from '../events/entries'
import { remarks as matchRemarks, takeBack } from '../events/match-talk'
import { lessons } from '../places/instructors'
import { stays } from '../places/lockers'
import { finds } from '../shop/finds'
import { marks } from '../shop/marks'
import { reviews } from '../shop/reviews'
import { trainings } from '../training/exercises'
import { rooms } from '../training/rooms'
import { routes } from '../training/routes'
import { workouts } from '../training/workouts'
import { addresses } from './addresses'
import { challenges } from './challenges'
import { communities, type Community } from './communities'
import { blocks, follows } from './follows'
import { messages } from './messages'
import { echoes, notices } from './notices'
import { people, type Person } from './people'
import { players } from './players'
import { postings } from './points'
import { posts } from './posts'
import { signIns } from './sign-ins'

function drop<Row>(rows: Row[], isGone: (row: Row) => boolean) {
  for (const row of rows.filter(isGone)) rows.splice(rows.indexOf(row), 1)
}

/** Deletes an account. What belongs to somebody goes with them, wherever others would still meet it. */
export function depart({ id }: Person) {
  const isMine = ({ person }: { person: number }) => person === id
  drop(people, person => person.id === id)

  drop(follows, ({ user, follows }) => [user, follows].includes(id))
  drop(blocks, ({ user, blocks }) => [user, blocks].includes(id))
  drop(messages, ({ from, to }) => [from, to].includes(id))
  drop(notices, notice => isMine(notice) || notice.from === id)
  drop(echoes, echo => isMine(echo) || echo.from === id)

  drop(posts, ({ user }) => user === id)
  for (const post of posts) {
    const threads = post.comments.filter(({ user }) => user === id).map(comment => comment.id)
    drop(post.comments, ({ user, answers, thread = 0 }) => [user, answers].includes(id) || threads.includes(thread))
    for (const { likes } of [post, ...post.comments]) likes.delete(id)
  }
  for (const find of finds) {
    drop(find.comments, isMine)
    for (const { likes } of [find, ...find.comments]) likes.delete(id)
  }
  for (const remark of matchRemarks.filter(isMine)) if (matchRemarks.includes(remark)) takeBack(remark)

  drop(challenges, isMine)
  for (const challenge of challenges) if (challenge.opponent?.person === id) challenge.opponent = undefined
  for (const community of communities) leaveBehind(community, id)
  for (const { members } of rooms) drop(members, member => member === id)

  for (const rows of [entries, helpers, lessons, stays, signIns, reviews, marks, routes, workouts, addresses, postings])
    drop<{ person: number }>(rows, isMine)
  drop(trainings, ({ user }) => user === id)
  drop(players, ({ owner }) => owner === id)
}

/** Whoever stands next leads on. What somebody had called people together for is off. */
function leaveBehind({ members, planned }: Community, id: number) {
  drop(members, ({ person }) => person === id)
  const next = members.toSorted((a, b) => b.role - a.role)[0]
  if (next) next.role = 2
  drop(planned, ({ organiser }) => organiser === id)
  for (const { people } of planned) drop(people, person => person === id)
}
