import { endpoints, paged, photoUrl, type Fields } from '../../api'
import { placeOf, pointOf } from '../../map/ground'
import { metresTo } from '../../map/places'
import { timeText } from '../../data/dates'
import { hasBlockBetween, refuseIfBlocked } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'
import {
  lengthOf,
  rate,
  addRemark,
  remarkOf,
  routeOf,
  routes,
  scoreOf,
  trackOf,
  usesBySport,
  type Remark,
  type SportsRoute,
} from '../../data/training/routes'

const doneBy = (route: SportsRoute) => usesBySport(route).reduce((sum, uses) => sum + uses)
/** Where a route begins. One without a track is placed in the middle of the city. */
const startOf = (route: SportsRoute) => trackOf(route)[0] ?? placeOf([0, 0])
const coverOf = ({ cover = '', told }: SportsRoute) => (told || cover ? photoUrl(told?.photos[0] ?? cover) : '')

const rowOf = (route: SportsRoute, place: Fields) => ({
  id: route.id,
  title: route.title,
  cover: coverOf(route),
  distance: metresTo(pointOf(startOf(route)), place),
  km: lengthOf(route),
  join_sports: doneBy(route),
  difficulty: route.difficulty,
})

/** The routes that each tab of the list shows. Without a tab, the user is searching. */
const TABS: Record<string, (place: Fields) => SportsRoute[]> = {
  1: () => routes.filter(({ told, difficulty }) => told ?? difficulty > 1),
  2: () => [...routes].sort((a, b) => doneBy(b) - doneBy(a)),
  3: place => {
    const far = new Map(routes.map(route => [route, metresTo(pointOf(startOf(route)), place)]))
    return [...routes].sort((a, b) => far.get(a)! - far.get(b)!)
  },
}

/** How much of a route's use is running, walking and riding, in whole per cent that add up to 100. */
function sharesOf(route: SportsRoute) {
  const uses = usesBySport(route)
  const sum = uses.reduce((sum, uses) => sum + uses)
  const [runs = 0, walks = 0] = uses.map(uses => (sum ? Math.round((uses / sum) * 100) : 0))
  return { pruns: runs, ponfoot: walks, pride: sum ? 100 - runs - walks : 0 }
}

const faceOf = (id: number) => {
  const { nickname = '已注销', avatar = '' } = personOf(id) ?? {}
  return { nickname, head_portrait: avatar }
}

/** The comments on a route, without those of people whom the user has blocked or who have blocked the user. */
const remarksFor = (user: Person, { remarks }: SportsRoute) =>
  remarks.filter(({ person }) => !hasBlockBetween(user.id, person))
const answersTo = (user: Person, route: SportsRoute, thread: number) =>
  remarksFor(user, route).filter(remark => remark.thread === thread)

const remarkRow = (remark: Remark, { id: user }: Person) => ({
  id: remark.id,
  ...faceOf(remark.person),
  createtime: timeText(remark.time),
  updatetime: timeText(remark.time),
  remark: remark.text,
  fabulous: remark.likes.size,
  isfabulous: remark.likes.has(user),
  // 1 is a comment, 2 a reply to it, 3 a reply to a reply.
  level: !remark.thread ? 1 : remark.answers === remark.thread ? 2 : 3,
  ReplyToUserNickname: remark.answers ? faceOf(remarkOf(remark.answers).person).nickname : '',
})

export default endpoints({
  'GET /api/v1/kvra/Sports_Line/list': ({ fields }) => {
    const { tabtype = '', keyword = '' } = fields
    const found = TABS[tabtype]?.(fields) ?? routes.filter(({ title, address }) => (title + address).includes(keyword))
    return paged(
      found.map(route => rowOf(route, fields)),
      fields,
    )
  },
  'GET /api/v1/kvra/Sports_Line/mapdata': ({ fields }) => {
    const rows = TABS[3]!(fields).map(route => ({
      id: route.id,
      km: lengthOf(route),
      sports_line_point: { cdata: JSON.stringify(trackOf(route)) },
    }))
    return paged(rows, fields, 50)
  },
  'GET /api/v1/kvra/Sports_Line/detail': ({ fields }) => {
    const route = routeOf(Number(fields.id))
    const { told, person, created, address } = route
    const { nickname: author, head_portrait: hear_partirat } = faceOf(person)
    const [lng, lat] = startOf(route)
    return {
      ...rowOf(route, fields),
      ...sharesOf(route),
      ...{ lng, lat, address, author, hear_partirat, createtime: timeText(created) },
      score: scoreOf(route),
      points: [{ cdata: JSON.stringify(trackOf(route)) }],
      photo_images: told?.photos.map(photoUrl) ?? null,
      recommend: told?.recommend ?? '',
      line_type: told?.type ?? '',
      road_type: told?.surface ?? '',
      sevice_facilities: told?.service ?? '',
      night_run: told?.night ?? '',
    }
  },
  'GET /api/v1/kvra/Sports_Line/evaluate': ({ user, fields }) => {
    const kind = ([2, 3, 4] as const)[Number(fields.sportstype) - 1] ?? 2
    const [difficulty, score] = [Number(fields.difficulty) || 0, Number(fields.score) || 0]
    rate(routeOf(Number(fields.slid)), { person: user.id, kind, difficulty, score })
  },

  'GET /api/v1/kvra/Sports_Line/discuss': ({ user, fields }) => {
    const route = routeOf(Number(fields.slid))
    const rows = remarksFor(user, route)
      .filter(({ thread }) => !thread)
      .reverse()
      .map(remark => {
        const answers = answersTo(user, route, remark.id).map(answer => remarkRow(answer, user))
        return { ...remarkRow(remark, user), commentid_num: answers.length, comment: answers.slice(0, 2) }
      })
    return paged(rows, fields)
  },
  'GET /api/v1/kvra/Sports_Line/replylist': ({ user, fields }) => {
    const thread = Number(fields.commentid)
    const rows = routes.flatMap(route => answersTo(user, route, thread)).map(answer => remarkRow(answer, user))
    return paged(rows, fields)
  },
  'GET /api/v1/kvra/Sports_Line/discussAdd': ({ user, fields }) => {
    const { slid, remark: text = '', commentid, pid } = fields
    const answered = Number(pid) || Number(commentid) || undefined
    if (answered) refuseIfBlocked(user.id, remarkOf(answered).person)
    addRemark(routeOf(Number(slid)), user.id, text, answered)
    return 1
  },
  // Returns 2 if the user likes the comment from now on, 1 if no longer.
  'GET /api/v1/kvra/Sports_Line/btnfabulous': ({ user, fields }) => {
    const { likes } = remarkOf(Number(fields.id))
    if (likes.delete(user.id)) return 1
    likes.add(user.id)
    return 2
  },
})
