import { endpoints, paged, photo, refuse, say, whole, type Fields } from '../frame'
import { world } from '../world'
import { inDays } from '../world/dates'
import { trainings } from '../world/exercises'
import { follow, hasBlocked, isFollowing, unfollow } from '../world/follows'
import { personOf, residents, type Person } from '../world/people'

const { follows, workouts } = world

const followersOf = (id: number) => follows.filter(({ follows }) => follows === id).reverse()
const followedBy = (id: number) => follows.filter(({ user }) => user === id).reverse()

/** People as the follow lists show them, each with the state that the list calls by its own name. */
function listed<Row extends object>(ids: number[], fields: Fields, rowOf: (id: number) => Row) {
  const rows = ids.flatMap(id => {
    const person = personOf(id)
    return person ? [{ avatar: person.avatar, nickname: person.nickname, ...rowOf(id) }] : []
  })
  return paged(rows, { page: fields.page })
}

/** Since when the records of a day, a week or a month count. */
const SINCE = [-Infinity, 0, -6, -29]

function energyOf({ id }: Person, { datetype = '0', plate_type = '0' }: Fields) {
  const since = inDays(SINCE[Number(datetype)] ?? 0).getTime() || -Infinity
  const outside = workouts
    .filter(({ person, kind, ended }) => person === id && ended.getTime() >= since && isWanted(kind))
    .map(({ seconds, calories }) => ({ seconds, calories }))
  const inside = trainings
    .filter(({ user, time }) => user === id && time * 1000 >= since && isWanted(1))
    .map(({ seconds, kcal }) => ({ seconds, calories: kcal }))
  const all = [...outside, ...inside]
  return {
    timenum: Math.round(all.reduce((sum, { seconds }) => sum + seconds, 0) / 60),
    heats: Math.round(all.reduce((sum, { calories }) => sum + calories, 0)),
  }

  function isWanted(kind: number) {
    return plate_type === '0' || plate_type === String(kind)
  }
}

export default endpoints({
  'GET /api/v1/my/Home/index': ({ user, fields }) => {
    const person = fields.user_id ? (personOf(fields.user_id) ?? refuse('用户不存在')) : user
    const { id, nickname, avatar, gender, birthday, bio, province, city, area, street, level, medals, score } = person
    if (hasBlocked(id, user.id)) refuse('对方已将你拉黑')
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
      street: street || null,
      phone: ['0470-88602100', '0470-88602101'],
      fans_count: followersOf(id).length,
      follow_count: followedBy(id).length,
      level: photo(`level-${level}`),
      medal: medals,
      score,
      is_admin: person === residents.yue,
      is_follow: Number(isFollowing(user.id, id)),
      is_pull_black: hasBlocked(user.id, id),
    }
  },
  'POST /api/User/profile': ({ user, fields }) => {
    const { nickname, avatar, gender, birthday, bio, address } = fields
    const [province, city, area, street] = address?.split('-') ?? []
    const given = { nickname, avatar, birthday, bio, province, city, area, street, gender: Number(gender) || undefined }
    // What is empty stays as it was.
    Object.assign(user, Object.fromEntries(Object.entries(given).filter(([, value]) => value)))
    return say('保存成功')
  },
  'GET /api/v1/my/Mysport/myVital': ({ user, fields }) => [energyOf(user, fields)],
  'POST /api/v1/my/config/health': ({ user, fields }) => {
    const value = Number(fields.num)
    if (fields.type && !(value > 0)) refuse('请输入正确的数值')
    if (fields.type === '1') user.height = value
    if (fields.type === '2') user.weight = value
    const { height, weight } = user
    const bmi = height && weight ? Math.round((weight / (height / 100) ** 2) * 10) / 10 : 0
    return fields.type ? bmi : { height, weight, bmi }
  },

  // Gates: the sample user has every right, so that each way can be gone.
  'GET /addons/match/Combined/jurisdiction': ({ user }) =>
    user === residents.qing ? whole({ code: '1', msg: '', data: null }) : refuse('您没有工作台权限'),
  'GET /addons/match/match_user/get_vol_info': ({ user }) =>
    [residents.qing, residents.mu].includes(user) ? { integral_level: 2 } : refuse('您还不是志愿者'),
  'GET /api/v1/kvra/book/qrcordOpenDoor': () => refuse('没有找到您在这里的预约'),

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
  // Some pages send the record's id, some the person's.
  'POST /addons/miniform/Followfans/cancelAttention': ({ user, fields }) => {
    const id = Number(fields.id)
    const mine = followedBy(user.id)
    const ended = mine.find(follow => follow.id === id) ?? mine.find(({ follows }) => follows === id)
    unfollow(follow => follow === ended)
    return say('取消关注')
  },
  'GET /addons/miniform/Followfans/myFans': ({ user, fields }) =>
    listed(
      followersOf(user.id).map(({ user }) => user),
      fields,
      id => ({ user_id: id, follow_id: user.id, othsi: Number(isFollowing(user.id, id)) }),
    ),
  'GET /addons/miniform/Followfans/myAttention': ({ user, fields }) => {
    const mine = new Map(followedBy(user.id).map(({ id, follows }) => [follows, id]))
    return listed([...mine.keys()], fields, id => ({
      id: mine.get(id),
      user_id: user.id,
      follow_id: id,
      other: Number(isFollowing(id, user.id)),
    }))
  },
  'GET /addons/miniform/Followfans/hisHerFans': ({ user, fields }) =>
    listed(
      followersOf(Number(fields.see_id)).map(({ user }) => user),
      fields,
      id => ({ user_id: id, follow_id: Number(fields.see_id), meit: Number(isFollowing(user.id, id)) }),
    ),
  'GET /addons/miniform/Followfans/hisHerAttention': ({ user, fields }) =>
    listed(
      followedBy(Number(fields.see_id)).map(({ follows }) => follows),
      fields,
      id => ({ user_id: Number(fields.see_id), follow_id: id, mef: Number(isFollowing(user.id, id)) }),
    ),
})
