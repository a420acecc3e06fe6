import { endpoints, paged, photoUrl, refuse, say, type Fields } from '../../api'
import {
  answerChallenge,
  addChallenge,
  challenges,
  stateOfChallenge,
  type Challenge,
} from '../../data/people/challenges'
import { communityOf, memberOf } from '../../data/people/communities'
import { momentOf, timeText } from '../../data/dates'
import { hasBlockBetween } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import { venueOf } from '../../data/places/venues'

const STATES = { open: 0, taken: 1, failed: 2 }

function recordOf(found: Challenge, user: Person) {
  const { id, theme, title, start, end, person, phone, words, opponent } = found
  const launcher = personOf(person)!
  const other = opponent && personOf(opponent.person)
  // While a challenge is open, everybody sees the challenger's phone number, to ask questions. Afterwards, only the
  // challenger and the opponent see it.
  const isShown = opponent
    ? [person, opponent.person].includes(user.id) && !hasBlockBetween(person, opponent.person)
    : stateOfChallenge(found) === 'open' || person === user.id
  return {
    id,
    a_theme: theme,
    title,
    startime: timeText(start),
    endtime: timeText(end),
    status: STATES[stateOfChallenge(found)],
    bgicon: photoUrl('medal-trophy-sun'),
    launch_userid: person,
    launch_nickname: launcher.nickname,
    launch_head: launcher.avatar,
    opponent_userid: other?.id ?? null,
    opponent_nickname: other?.nickname,
    opponent_head: other?.avatar,
    opponent_address: other && [other.city, other.area].join(''),
    opponent_tel: isShown ? opponent?.phone : '',
    opponent_remark: opponent?.words,
    tel: isShown ? phone : '',
    remark: words,
  }
}

/** Challenges that the user may see: none of people whom they have blocked or who have blocked them. */
const challengesFor = (user: Person, ofGroups: boolean) =>
  challenges.filter(
    ({ community, person }) => (community !== undefined) === ofGroups && !hasBlockBetween(user.id, person),
  )

/** Lists challenges. Status -1 means those that failed, 1 those that found an opponent, anything else all. */
const list = (ofGroups: boolean, user: Person, { status = '0', ismy, page }: Fields) => {
  const wanted = { '-1': 'failed', 1: 'taken' }[status]
  const found = challengesFor(user, ofGroups).filter(
    one =>
      (!wanted || stateOfChallenge(one) === wanted) &&
      (ismy !== '1' || one.person === user.id || one.opponent?.person === user.id),
  )
  return paged(
    found.reverse().map(one => recordOf(one, user)),
    { page },
  )
}

const detail = (ofGroups: boolean, user: Person, { id }: Fields) => {
  const found = challengesFor(user, ofGroups).find(one => one.id === Number(id))
  return found ? recordOf(found, user) : null
}

const wantedOf = ({ startime = '', endtime = '', a_theme = '', tel = '', remark = '' }: Fields, user: Person) => ({
  theme: a_theme,
  start: momentOf(startime),
  end: momentOf(endtime),
  phone: tel,
  words: remark,
  person: user.id,
})

/** Finding an opponent, and accepting a challenge. */
export default endpoints({
  'GET /api/v1/find/Engagement/personalList': ({ user, fields }) => list(false, user, fields),
  'GET /api/v1/find/Engagement/groupList': ({ user, fields }) => list(true, user, fields),
  'GET /api/v1/find/Engagement/personalDetail': ({ user, fields }) => detail(false, user, fields),
  'GET /api/v1/find/Engagement/groupDetail': ({ user, fields }) => detail(true, user, fields),
  'POST /api/v1/find/Engagement/personalEngagement': ({ user, fields }) => {
    if (!fields.sid) refuse('请选择场地')
    addChallenge({ ...wantedOf(fields, user), title: venueOf(Number(fields.sid)).name })
    return say('发布成功')
  },
  'POST /api/v1/find/Engagement/groupEngagement': ({ user, fields }) => {
    const community = communityOf(Number(fields.gid))
    if (!memberOf(community, user.id)) refuse('只能以自己的社群发起')
    addChallenge({ ...wantedOf(fields, user), title: community.title, community: community.id })
    return say('发布成功')
  },
  'GET /api/v1/find/Engagement/personalFight': ({ user, fields: { id, tel = '', remark = '' } }) => {
    answerChallenge(Number(id), user.id, tel, remark)
    return say('应战成功')
  },
})
