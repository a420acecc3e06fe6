import { endpoints, paged } from '../../api'
import { dayOf, unixSeconds, timeText } from '../../data/dates'
import { people } from '../../data/people/people'
import { balanceOf, transactionsOf } from '../../data/people/points'
import {
  MAKE_UP_POINTS,
  makeUpSignIn,
  isSignedToday,
  POINTS_BY_DAY,
  rewardAfter,
  signIn,
  signInsOf,
  streakOf,
  streakUntil,
} from '../../data/people/sign-ins'

export default endpoints({
  'GET /api/fenwshop/signin/getSignin': ({ user: { id } }) => ({
    signin: Number(isSignedToday(id)),
    successions: streakOf(id),
    score: rewardAfter(streakOf(id)),
    date: dayOf(new Date()),
    isfillup: 1,
    fillupscore: MAKE_UP_POINTS,
    signinscore: Object.fromEntries(POINTS_BY_DAY.map((points, at) => [at < 7 ? `s${at + 1}` : 'sn', points])),
    list: signInsOf(id).map(({ time }) => ({ createtime: unixSeconds(time) })),
    user_score: balanceOf(id, 'points'),
  }),
  'POST /api/fenwshop/signin/dosign': ({ user }) => signIn(user.id),
  'GET /api/fenwshop/signin/fillup': ({ user, fields }) => makeUpSignIn(user.id, fields.date ?? ''),
  'POST /api/fenwshop/signin/rank': () => ({
    ranklist: people
      .map(({ id, avatar, nickname }) => ({
        id,
        user: { avatar, nickname, score: balanceOf(id, 'points') },
        days: signInsOf(id).length,
      }))
      .filter(({ days }) => days)
      .sort((a, b) => b.days - a.days || b.user.score - a.user.score),
  }),
  // The older pages rank users by the current streak of their daily sign-ins.
  'GET /addons/miniform/signin/rank': ({ user }) => {
    const board = people
      .map(({ id, avatar, nickname }) => ({ id, user: { avatar, nickname }, days: streakOf(id) }))
      .filter(({ days }) => days)
      .sort((a, b) => b.days - a.days)
    return {
      ranklist: board,
      self_rank: board.findIndex(({ id }) => id === user.id) + 1,
      successions: streakOf(user.id),
    }
  },
  'GET /addons/miniform/signin/log': ({ user, fields }) => {
    const rows = signInsOf(user.id).toSorted((a, b) => b.time.getTime() - a.time.getTime())
    return paged(
      rows.map(({ day, time }) => ({
        type: '每日签到',
        successions: streakUntil(user.id, day),
        createtime: timeText(time),
      })),
      fields,
    )
  },
  'POST /api/fenwshop/user/scoreLog': ({ user, fields }) =>
    paged(
      transactionsOf(user.id, 'points').map(({ amount, title, time }) => ({
        score: amount,
        memo: title,
        createtime: unixSeconds(time),
      })),
      fields,
    ),
})
