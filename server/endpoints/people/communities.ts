import { endpoints, listOf, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { placeOf, pointOf, type Point } from '../../map/ground'
import { CITY, PROVINCE } from '../../data/city'
import {
  callOff,
  communities,
  communitiesOf,
  communityOf,
  updateCommunity,
  createCommunity,
  handOver,
  hasAsked,
  join,
  isPresident,
  leave,
  manageMember,
  meetingOf,
  memberOf,
  planMeeting,
  updateMeeting,
  takePart,
  kcalByMember,
  weeklyBoard,
  type Community,
  type CommunityMeeting,
  type Member,
} from '../../data/people/communities'
import { momentOf, timeText, PAST_WEEK_DAYS } from '../../data/dates'
import { hasBlockBetween, isFollowing } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import { sports } from '../../data/training/sports'

const communityIn = ({ id }: Fields) => communityOf(Number(id))

const communityRow = ({ id, title, photo, sports, remark, members }: Community) => ({
  id,
  title,
  headimage: photo,
  tagname: sports.join(','),
  remark,
  members: members.length,
})

const faceOf = (person: number, user: Person) => {
  const { id, nickname, avatar } = personOf(person) ?? { id: person, nickname: '已注销', avatar: '' }
  return { userid: id, nickname, headimage: avatar, isfollw: Number(isFollowing(user.id, id)) }
}

/**
 * Returns whether the user may see a member: not if one of them has blocked the other, unless the user leads the
 * community.
 */
const isSeenIn = (community: Community, user: Person) => (person: number) =>
  (memberOf(community, user.id)?.role ?? 0) > 0 || !hasBlockBetween(user.id, person)

/** The members whom the user may see. Those who lead come first. */
const membersOf = (community: Community, user: Person) =>
  community.members
    .filter(({ person }) => isSeenIn(community, user)(person))
    .sort((a, b) => b.role - a.role)
    .map(({ id, person, role }: Member) => ({ ...faceOf(person, user), id, membertype: role }))

const placeIn = ({ lng, lat }: Fields) => pointOf([Number(lng), Number(lat)])
const mapped = (at: Point) => {
  const [lng, lat] = placeOf(at)
  return { lng, lat }
}

function communityRecord(community: Community, user: Person) {
  const role = memberOf(community, user.id)?.role ?? -1
  const board = weeklyBoard()
  const place = board.findIndex(line => line.community === community)
  return {
    ...communityRow(community),
    createtime: community.founded,
    member: paged(membersOf(community, user), {}),
    curdate: { num: kcalByMember(community).length },
    weekdate: { num: kcalByMember(community, PAST_WEEK_DAYS).length },
    cityrank: { sh: board[place]!.kcal },
    arearank: { rownum: place + 1 },
    province: PROVINCE,
    city: CITY,
    area: community.district,
    address: community.address,
    ...mapped(community.at),
    isAuth: Number(community.asksFirst),
    membertype: role,
    ismy: Number(role >= 0),
    isapply: Number(hasAsked(community, user.id)),
    president: Number(role === 2),
  }
}

const sportId = (title: string) => sports.find(sport => sport.title === title)?.id ?? 0

const meetingRow = ({ id, title, cover, sport, start, end, place, people }: CommunityMeeting) => ({
  id,
  title,
  cover,
  sportsitem_id: sportId(sport),
  startime: timeText(start),
  endtime: timeText(end),
  address: place,
  members: people.length,
})

const planIn = (fields: Fields) => ({
  title: fields.title || refuse('请填写活动名称'),
  cover: fields.cover ?? '',
  sport: sports.find(({ id }) => id === Number(fields.sportsitem_id))?.title ?? refuse('请选择类型'),
  start: momentOf(fields.startime ?? ''),
  end: momentOf(fields.endtime ?? ''),
  signUpUntil: momentOf(fields.sign_time ?? ''),
  place: fields.address ?? '',
  at: placeIn({ lng: fields.address_lng, lat: fields.address_lat }),
  price: fields.price_range ?? '',
  remark: fields.remark ?? '',
  images: listOf(fields.remark_images),
})

/** By `datetype` (day, week, month, year): the first day whose kilocalories count, in days before today. */
const PERIOD_DAYS: Record<string, number> = { 1: 0, 2: PAST_WEEK_DAYS, 3: 29, 4: 364 }

export default endpoints({
  'GET /api/v1/find/sports_group/sportsItme': () =>
    sports.map(({ id, title, picture }) => ({ id, title, icon_url: photoUrl(`sport-${picture}`) })),

  'GET /api/v1/find/sports_group/list': ({ fields }) => {
    const { tid, keywordkey = '' } = fields
    const sport = sports.find(({ id }) => id === Number(tid))?.title
    const found = communities.filter(
      ({ title, sports }) => title.includes(keywordkey.trim()) && (!sport || sports.includes(sport)),
    )
    return paged(found.map(communityRow), fields)
  },
  'POST /api/v1/group/sports_group/list': ({ user, fields }) => {
    const own = communities.filter(community => isPresident(community, user.id))
    return paged(own.map(communityRow), fields)
  },
  'GET /api/v1/find/sports_group/mylist': ({ user, fields }) => {
    const isAny = fields.isp === '1'
    const joined = communitiesOf(user.id).filter(community => isAny || !isPresident(community, user.id))
    const rows = joined.map(community => ({
      sgid: community.id,
      sports_group: { ...communityRow(community), address: community.address },
    }))
    return paged(rows, fields)
  },
  'GET /api/v1/find/sports_group/detail': ({ user, fields }) => communityRecord(communityIn(fields), user),

  'POST /api/v1/find/sports_group/add': ({ user, fields }) => {
    const { title = '', headimage = '', remark = '', area = '', address = '' } = fields
    const sports = listOf(fields.tagname)
    const { id } = createCommunity(user.id, {
      title,
      photo: headimage,
      remark,
      sports,
      district: area,
      address,
      at: placeIn(fields),
    })
    return say('创建成功', { id })
  },
  'POST /api/v1/find/sports_group/sportsGroupEdit': ({ user, fields }) => {
    const { title = '', headimage = '', remark = '', area = '', address = '', isAuth } = fields
    const described = { title, photo: headimage, remark, district: area, address, at: placeIn(fields) }
    updateCommunity(communityIn(fields), user.id, { ...described, asksFirst: isAuth === '1' })
    return say('修改成功')
  },

  'POST /api/v1/find/sports_group/join': ({ user, fields }) =>
    say(join(communityIn(fields), user.id, fields.applyremark) ? '已加入' : '申请已提交，请等待审核'),
  'GET /api/v1/find/sports_group/out': ({ user, fields }) => {
    leave(communityIn(fields), user.id)
    return say('已退出社群')
  },
  'GET /api/v1/find/sports_group/members': ({ user, fields }) => paged(membersOf(communityIn(fields), user), fields),
  'GET /api/v1/find/sports_group/cancelVicePre': ({ user, fields }) => {
    manageMember(user.id, Number(fields.id), fields.issetv ? 'lower' : 'raise')
    return say('设置成功')
  },
  'GET /api/v1/find/sports_group/kick': ({ user, fields }) => {
    manageMember(user.id, Number(fields.id), 'expel')
    return say('已踢出社群')
  },
  'GET /api/v1/find/sports_group/tranPre': ({ user, fields }) => {
    handOver(user.id, Number(fields.id))
    return say('转让成功')
  },

  'GET /api/v1/find/sports_group/activityList': ({ fields }) =>
    paged(communityIn(fields).planned.map(meetingRow), fields),
  'GET /api/v1/find/sports_group/activityDetail': ({ user, fields }) => {
    const { community, meeting } = meetingOf(Number(fields.id))
    const { lng, lat } = mapped(meeting.at)
    return {
      ...meetingRow(meeting),
      sgid: community.id,
      xunjing_sp: { title: meeting.sport },
      sign_time: timeText(meeting.signUpUntil),
      address_lng: lng,
      address_lat: lat,
      price_range: meeting.price,
      remark: meeting.remark,
      remark_images: meeting.images,
      create_nickname: personOf(meeting.organiser)?.nickname,
      iscreateor: Number(isPresident(community, user.id)),
      ismember: Number(meeting.people.includes(user.id)),
    }
  },
  'GET /api/v1/find/sports_group/activityMember': ({ user, fields }) => {
    const { community, meeting } = meetingOf(Number(fields.id))
    const seen = meeting.people.filter(isSeenIn(community, user))
    return paged(
      seen.map(person => faceOf(person, user)),
      fields,
    )
  },
  'POST /api/v1/find/sports_group/activityAdd': ({ user, fields }) => {
    planMeeting(communityOf(Number(fields.sgid)), user.id, planIn(fields))
    return say('操作成功')
  },
  'POST /api/v1/find/sports_group/activityEdit': ({ user, fields }) => {
    updateMeeting(user.id, Number(fields.id), planIn(fields))
    return say('修改成功')
  },
  'GET /api/v1/find/sports_group/activityJoin': ({ user, fields }) => {
    takePart(user.id, Number(fields.id))
    return say('参加成功')
  },
  'GET /api/v1/find/sports_group/activityCanel': ({ user, fields }) => {
    callOff(user.id, Number(fields.id))
    return say('活动已取消')
  },

  'GET /api/v1/find/sports_group/membervital': ({ user, fields }) => {
    const community = communityIn(fields)
    const isSeen = isSeenIn(community, user)
    const lines = kcalByMember(community, PERIOD_DAYS[fields.datetype ?? '']).filter(({ person }) => isSeen(person))
    return paged(
      lines.map(({ person, kcal }) => ({ ...faceOf(person, user), sports_heats: kcal })),
      fields,
    )
  },
  'GET /api/v1/find/sports_group/datavital': ({ fields }) => {
    const among = communities.filter(({ district }) => fields.isarea !== '1' || district === fields.area)
    return paged(
      weeklyBoard(among).map(({ community, kcal }) => ({ ...communityRow(community), sh: kcal || null })),
      fields,
    )
  },
})
