import { endpoints, photoUrl, refuse, say, type Fields } from '../../api'
import { CITY } from '../../data/city'
import { dateText, unixSeconds, timeText } from '../../data/dates'
import { entrantCount, isEntered } from '../../data/events/entries'
import {
  DECLARATION_TEXT,
  eventCategories,
  eventOf,
  events,
  signUpStateOf,
  stateOfEvent,
  WITHDRAWAL_TEXT,
  type CityEvent,
} from '../../data/events/events'
import {
  threadStart,
  likersOf,
  addRemark,
  remarks,
  removeRemark,
  toggleLike,
  type Remark,
} from '../../data/events/match-comments'
import { hasBlockBetween, refuseIfBlocked } from '../../data/people/follows'
import { personOf, type Person } from '../../data/people/people'

const matches = events.filter(({ kind }) => kind === 'match')
const matchOf = ({ match_id }: Fields) => eventOf(Number(match_id))

const SIGN_UP = { coming: '未开始', open: '报名中', over: '报名结束' }
const RACE = { coming: '未开始', running: '进行中', over: '已结束' }

/**
 * The state that the lists show: 报名中 while the event can be entered, otherwise whether it is ahead, running or over.
 */
export const stateTextOf = (event: CityEvent) =>
  signUpStateOf(event) === 'open' ? SIGN_UP.open : RACE[stateOfEvent(event)]

/** The rows of an event in the list: the match and, if it needs volunteers, the call for them. */
function rowsOf(event: CityEvent) {
  const { id, title, start, signUp, volunteers } = event
  const row = {
    id,
    activity_type: 1,
    title,
    images: photoUrl(`${event.photo}-wide`),
    game_start_time: unixSeconds(start),
    begintime: unixSeconds(signUp.from),
    endtime: unixSeconds(signUp.to),
    match_status: stateTextOf(event),
  }
  if (!volunteers) return [row]
  const match_status = volunteers.until > new Date() ? '报名中' : '已结束'
  return [
    row,
    {
      ...row,
      id: volunteers.id,
      activity_type: 2,
      title: `${title}志愿者招募`,
      images: photoUrl('road-dusk-stretch-mu-wide-6'),
      endtime: unixSeconds(volunteers.until),
      match_status,
    },
  ]
}

/** Matches that can be entered come first, the next one at the top. The others follow, the latest first. */
const inOrder = () => {
  const isOpen = (event: CityEvent) => Number(signUpStateOf(event) === 'open')
  return matches.toSorted(
    (a, b) => isOpen(b) - isOpen(a) || (a.start.getTime() - b.start.getTime()) * (isOpen(a) ? 1 : -1),
  )
}

const CONDITIONS: Record<string, (event: CityEvent, wanted: string) => boolean> = {
  query: ({ title }, words) => title.includes(words.trim()),
  'custom[category_id]': ({ category }, id) => category === Number(id),
  'custom[city]': (_, city) => city === CITY,
  'custom[year]': ({ start }, year) => timeText(start).startsWith(year),
  'custom[month]': ({ start }, month) => timeText(start).startsWith(month.replace(/-(\d)$/, '-0$1')),
}

function matchRecord(event: CityEvent, user: Person) {
  const { id, title, introduction, place, groups, withdrawal, signUp, start, needsName } = event
  const [ground] = event.photo.split('-')
  return {
    id,
    title,
    introduction,
    cover: photoUrl(event.photo),
    images: [`${event.photo}-wide`, `${ground}-dawn-wide-${id}`, `${ground}-dusk-wide-${id + 3}`].map(photoUrl),
    begintime: unixSeconds(signUp.from),
    endtime: unixSeconds(signUp.to),
    game_start_time: unixSeconds(start),
    info_status: isEntered(user.id, id) ? '已报名' : SIGN_UP[signUpStateOf(event)],
    files: [{ name: '竞赛规程', ext: 'pdf', url: `/uploads/papers/rules-${id}.pdf` }],
    match_content:
      `<p>${introduction}</p><p><img src="${photoUrl(`${ground}-spring-wide-${id + 5}`)}"></p>` +
      `<p>集合地点：${place}。开赛前九十分钟开始检录和存包，请带身份证领取号码布。</p>`,
    people_num: groups.reduce((sum, { places }) => sum + places, 0),
    is_cert: Number(needsName),
    disclaimer: DECLARATION_TEXT,
    retreat_status: withdrawal ? 1 : 0,
    retreat_time: withdrawal ? dateText(withdrawal) : '',
    retreat_rule: withdrawal ? WITHDRAWAL_TEXT : '',
    batch: groups.map(group => ({
      id: group.id,
      name: group.title,
      player_num: entrantCount(event, group),
      people_num: group.places,
      batch_material: group.packs.map(({ id, title, yuan, address }) => ({
        id: 9000 + id,
        price: yuan.toFixed(2),
        material: { id, title, address },
      })),
    })),
  }
}

const faceOf = (id: number) => {
  const { nickname, avatar } = personOf(id) ?? { nickname: '已注销', avatar: '' }
  return { nickname, avatar }
}
/**
 * Whether the user may read a comment: not if a block separates them from its author, or from the author of a comment
 * that it answers.
 */
const isFor = (user: Person, { person, answers }: Remark): boolean =>
  !hasBlockBetween(user.id, person) && (!answers || isFor(user, answers))
const remarksFor = (user: Person) => remarks.filter(said => isFor(user, said))
const answersTo = (said: Remark, user: Person) =>
  remarksFor(user).filter(each => each !== said && threadStart(each) === said)

const remarkRecord = (said: Remark, user: Person) => ({
  id: said.id,
  pid: said.answers?.id ?? 0,
  user_id: said.person,
  user: faceOf(said.person),
  content: said.text,
  createtime: unixSeconds(said.time),
  likes: said.likes.size,
  comments: answersTo(said, user).length,
  support: said.likes.has(user.id) ? [{ user_id: user.id }] : [],
  pcomment: said.answers && {
    id: said.answers.id,
    pid: said.answers.answers?.id ?? 0,
    content: said.answers.text,
    user: faceOf(said.answers.person),
  },
})
const remarkOf = ({ comment_id }: Fields) => remarks.find(({ id }) => id === Number(comment_id)) ?? refuse('评论不存在')

/** Finding a match, and the comments on it. */
export default endpoints({
  'GET /addons/match/category/list': () =>
    eventCategories.filter(({ online }) => !online).map(({ id, title }, sort) => ({ id, title, sort, nature: 1 })),
  'GET /addons/match/match/city': () => [CITY],
  'GET /addons/match/match/list_volunteer': ({ fields }) => {
    const asked = Object.entries(CONDITIONS).filter(([name]) => fields[name])
    const state = fields['custom[signup_status]']
    const rows = inOrder()
      .filter(event => asked.every(([name, fits]) => fits(event, fields[name]!)))
      .flatMap(rowsOf)
      .filter(({ match_status }) => !state || match_status === state)
    return { rows, total: rows.length }
  },
  'GET /addons/match/match/info': ({ user, fields }) => matchRecord(matchOf(fields), user),

  'POST /addons/match/form/info': () => ({ fields: [{ tpl: { type: 'string' } }, { tpl: { type: 'select' } }] }),

  'GET /addons/match/collect/list': ({ fields }) => {
    const rows = [...likersOf(matchOf(fields))].map(user_id => ({ user_id }))
    return { rows, total: rows.length }
  },
  'POST /addons/match/collect/toggle': ({ user, fields }) =>
    say(toggleLike(likersOf(matchOf(fields)), user.id) ? '点赞成功' : '取消点赞'),
  'GET /addons/match/comment/list': ({ user, fields }) => {
    const event = matchOf(fields)
    const asked = Number(fields.pid)
    const all = asked
      ? answersTo(remarkOf({ comment_id: fields.pid }), user)
      : remarksFor(user)
          .filter(said => !said.answers)
          .reverse()
    const rows = all.filter(said => said.event === event)
    return { rows: rows.slice(0, Number(fields.limit) || 10).map(said => remarkRecord(said, user)), total: rows.length }
  },
  'POST /addons/match/comment/create': ({ user, fields }) => {
    const text = fields.content?.trim() || refuse('请输入评论内容')
    const answered = Number(fields.pid) ? remarkOf({ comment_id: fields.pid }) : undefined
    if (answered) refuseIfBlocked(user.id, answered.person)
    addRemark(matchOf(fields), user.id, text, answered)
    return say(answered ? '回复成功' : '评论成功')
  },
  'GET /addons/match/comment/support': ({ user, fields }) =>
    say(toggleLike(remarkOf(fields).likes, user.id) ? '点赞成功' : '取消点赞'),
  'POST /addons/match/comment/delete': ({ user, fields }) => {
    const said = remarkOf(fields)
    if (said.person !== user.id) refuse('只能删除自己的评论')
    removeRemark(said)
    return say('删除成功')
  },
  'POST /addons/match/comment/report': ({ fields }) => say(remarkOf(fields) && '举报成功'),
})
