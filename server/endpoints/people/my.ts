import { endpoints, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { samplePhoneNumber } from '../../data/city'
import { workplacesOf } from '../../data/places/bookings'
import { dayOf, inDays, PAST_WEEK_DAYS } from '../../data/dates'
import { effortsOf, sumOf, type Effort } from '../../data/training/efforts'
import { follow, follows, hasBlockBetween, hasBlocked, isFollowing, unfollow } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import { balanceOf } from '../../data/people/points'
import { posts } from '../../data/people/posts'
import { countMedals, levelOf } from '../../data/training/medals'

const followersOf = (id: number) => follows.filter(({ follows }) => follows === id).reverse()
const followedBy = (id: number) => follows.filter(({ user }) => user === id).reverse()

/**
 * A page of people for one of the follow lists. Each list has its own name for the follow state, so `rowOf` adds it.
 */
function listed<Row extends object>(user: Person, ids: number[], fields: Fields, rowOf: (id: number) => Row) {
  const seen = hasBlockBetween(user.id, Number(fields.see_id)) ? [] : ids.filter(id => !hasBlockBetween(user.id, id))
  const rows = seen.flatMap(id => {
    const person = personOf(id)
    return person ? [{ avatar: person.avatar, nickname: person.nickname, ...rowOf(id) }] : []
  })
  return paged(rows, { page: fields.page })
}

/** By `datetype` (all, day, week, month): the first day whose records count, in days from today. */
const FIRST_DAYS = [-Infinity, 0, -PAST_WEEK_DAYS, -29]

const effortsIn = ({ id }: Person, { datetype = '0' }: Fields) =>
  effortsOf(id, inDays(FIRST_DAYS[Number(datetype)] ?? 0).getTime() || -Infinity)

const PICTURES = {
  1: 'room-day-squat-qing',
  2: 'river-dawn-run-qing',
  3: 'hills-spring-walk-qing',
  4: 'road-day-ride-qing',
}
const recordOf = ({ id, kind, title, jump, seconds, kcal }: Effort) => {
  const [name, ...more] = title.split(' ')
  return {
    id,
    icon: jump ? `/static/AI/move/${jump}.svg` : photoUrl(PICTURES[kind]),
    title: name,
    sports_name: more.join(' '),
    sports_timenum: Math.round(seconds / 60),
    sports_heats: kcal,
  }
}

function energyOf(user: Person, fields: Fields) {
  const { plate_type = '0' } = fields
  const wanted = effortsIn(user, fields).filter(({ kind }) => plate_type === '0' || plate_type === String(kind))
  const { seconds, kcal } = sumOf(wanted)
  return { timenum: Math.round(seconds / 60), heats: kcal }
}

export default endpoints({
  'GET /api/v1/my/Home/index': ({ user, fields }) => {
    const person = fields.user_id ? (personOf(fields.user_id) ?? refuse('用户不存在')) : user
    const { id, nickname, avatar, gender, birthday, bio, province, city, area, street } = person
    if (hasBlocked(id, user.id)) refuse('对方已将你拉黑')
    const staff = workplacesOf(id)
    return {
      id,
      nickname,
      avatar,
      gender,
      birthday,
      bio,
      province,
      city,
      area,
      // Only the user themselves sees their street.
      street: (person === user && street) || null,
      phone: [samplePhoneNumber(88_602_100), samplePhoneNumber(88_602_099)],
      follow: posts.filter(post => post.user === id).length,
      fans_count: followersOf(id).length,
      follow_count: followedBy(id).length,
      level: photoUrl(`level-${levelOf(id)}`),
      medal: countMedals(id),
      score: balanceOf(id, 'points'),
      is_admin: !!staff,
      admininfo: staff &&
        person === user && { shopname: staff.shop, is_shopowner: staff.leads ? 2 : 1, todaytotal: staff.today },
      is_follow: Number(isFollowing(user.id, id)),
      is_pull_black: hasBlocked(user.id, id),
    }
  },
  'POST /api/User/profile': ({ user, fields }) => {
    const { nickname, avatar, gender, birthday, bio, address } = fields
    const [province, city, area, street] = address?.split('-') ?? []
    const given = {
      nickname,
      avatar,
      birthday: birthday?.trim(),
      bio,
      province,
      city,
      area,
      street,
      gender: Number(gender) || undefined,
    }
    // Empty fields stay as they were. Only the bio may be cleared: a request with a nickname holds the whole profile.
    Object.assign(user, Object.fromEntries(Object.entries(given).filter(([, value]) => value)))
    if (nickname) user.bio = bio ?? ''
    return say('保存成功')
  },
  'GET /api/v1/my/Mysport/myVital': ({ user, fields }) => [energyOf(user, fields)],
  'GET /api/v1/my/Mysport/myVitalDay': ({ user }) => new Set(effortsOf(user.id).map(({ time }) => dayOf(time))).size,
  'GET /api/v1/my/Mysport/myRecode': ({ user, fields }) => {
    const efforts = effortsIn(user, fields)
    const { data: days, last_page } = paged([...new Set(efforts.map(({ time }) => dayOf(time)))], fields)
    const data = days.map(date => ({ date, record: efforts.filter(({ time }) => dayOf(time) === date).map(recordOf) }))
    return { data, totalpage: last_page }
  },
  'POST /api/v1/my/config/health': ({ user, fields }) => {
    const value = Number(fields.num)
    if (fields.type && !(value > 0)) refuse('请输入正确的数值')
    if (fields.type === '1') user.height = value
    if (fields.type === '2') user.weight = value
    const { height, weight } = user
    const bmi = height && weight ? Math.round((weight / (height / 100) ** 2) * 10) / 10 : null
    return fields.type ? bmi : { height, weight, bmi }
  },

  'POST /addons/miniform/Followfans/follow': ({ user, fields }) => {
    const other = personOf(fields.follow_id) ?? refuse('用户不存在')
    if (other === user) refuse('不能关注自己')
    follow(user.id, other.id)
    return say('关注成功')
  },
  'POST /addons/miniform/Followfans/delOters': ({ user, fields }) => {
    unfollow(({ user: id, follows }) => id === user.id && follows === Number(fields.common_id))
    return say('取消关注')
  },
  // Some pages send the id of the follow record, others that of the person.
  'POST /addons/miniform/Followfans/cancelAttention': ({ user, fields }) => {
    const id = Number(fields.id)
    const mine = followedBy(user.id)
    const ended = mine.find(follow => follow.id === id) ?? mine.find(({ follows }) => follows === id)
    unfollow(follow => follow === ended)
    return say('取消关注')
  },
  'GET /addons/miniform/Followfans/myFans': ({ user, fields }) =>
    listed(
      user,
      followersOf(user.id).map(({ user }) => user),
      fields,
      id => ({ user_id: id, follow_id: user.id, othsi: Number(isFollowing(user.id, id)) }),
    ),
  'GET /addons/miniform/Followfans/myAttention': ({ user, fields }) => {
    const mine = new Map(followedBy(user.id).map(({ id, follows }) => [follows, id]))
    return listed(user, [...mine.keys()], fields, id => ({
      id: mine.get(id),
      user_id: user.id,
      follow_id: id,
      other: Number(isFollowing(id, user.id)),
    }))
  },
  'GET /addons/miniform/Followfans/hisHerFans': ({ user, fields }) =>
    listed(
      user,
      followersOf(Number(fields.see_id)).map(({ user }) => user),
      fields,
      id => ({ user_id: id, follow_id: Number(fields.see_id), meit: Number(isFollowing(user.id, id)) }),
    ),
  'GET /addons/miniform/Followfans/hisHerAttention': ({ user, fields }) =>
    listed(
      user,
      followedBy(Number(fields.see_id)).map(({ follows }) => follows),
      fields,
      id => ({ user_id: Number(fields.see_id), follow_id: id, mef: Number(isFollowing(user.id, id)) }),
    ),
})
