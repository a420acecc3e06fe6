import { endpoints, paged, photoUrl, refuse, replyWithBody, type Fields } from '../../api'
import { certificatesOf } from '../../data/events/certificates'
import { dateText, durationText } from '../../data/dates'
import { organisations } from '../../data/places/directories'
import { entries, entryOf, isEntered } from '../../data/events/entries'
import {
  DECLARATION_TEXT,
  eventCategories,
  eventOf,
  events,
  stateOfEvent,
  type CityEvent,
} from '../../data/events/events'
import { personOf, type Person } from '../../data/people/people'

const WALKS = { id: 0, title: '日常跑', type: 0, cover: photoUrl('hills-spring-walk-ye-qing-wide-8') }
const eventsIn = (category: number) => events.filter(event => event.kind === 'online' && event.category === category)
const RANKING_ROWS = 50

const timesOf = ({ signUp, start, end }: CityEvent) => ({
  reg_start_time: dateText(signUp.from),
  reg_end_time: dateText(signUp.to),
  match_start_time: dateText(start),
  match_end_time: dateText(end),
})

const resultOf = (person: number, event: CityEvent) => entryOf(person, event.id)?.result
const hasFinished = (person: number, event: CityEvent) => Number(resultOf(person, event)?.isFinished ?? false)

const rowOf = (event: CityEvent, { id: user }: Person) => ({
  id: event.id,
  title: event.title,
  banner: photoUrl(`${event.photo}-wide`),
  ...timesOf(event),
  user_regstatus: Number(isEntered(user, event.id)),
  user_finsih: hasFinished(user, event),
  match_status: { coming: 0, running: 1, over: 2 }[stateOfEvent(event)],
  reg_status: 1,
})

function detailOf(event: CityEvent, { id: user }: Person) {
  const [first] = event.groups
  const [ground] = event.photo.split('-')
  return {
    id: event.id,
    title: event.title,
    cover: photoUrl(`${event.photo}-wide`),
    poster: photoUrl(event.photo),
    introduction: event.introduction,
    remark:
      `<p>${event.introduction}</p><p><img src="${photoUrl(`${ground}-day-wide-${event.id + 5}`)}"></p>` +
      '<p>报名后在比赛时间内打开这里，点“开始比赛”。手机会记录路线、距离和用时，跑完就能看到成绩和证书。</p>',
    ...timesOf(event),
    user_regstatus: Number(isEntered(user, event.id)),
    user_finish: hasFinished(user, event),
    cate: { type: event.online?.route ? 1 : 0 },
    group: event.groups.map(({ id, title, kilometres }) => ({ id, title, km: kilometres })),
    // The packs that runners can choose: those of the first group, as all groups have the same.
    package: first?.packs.map(({ id, title, yuan, isPosted }) => ({
      id,
      title,
      cover: photoUrl(isPosted ? `finisher-${first.kilometres}` : `${event.photo}-wide`),
      saleprice: yuan.toFixed(2),
      is_express: Number(isPosted ?? false),
    })),
    is_match_package: 1,
    finish_type: Number(event.online?.isCumulative ?? false),
    affirms: DECLARATION_TEXT,
    form_status: Number(event.online?.hasForm ?? false),
    form_h5url: '',
  }
}

/** The runners who have finished, the fastest first. */
const rankingOf = (event: CityEvent) =>
  entries
    .filter(entry => entry.event === event && entry.result?.isFinished)
    .sort((a, b) => a.result!.seconds - b.result!.seconds)
    .slice(0, RANKING_ROWS)
    .map(({ id, person, result }, at) => {
      const { nickname = '已注销', avatar = '' } = personOf(person) ?? {}
      return { id, person, rank: at + 1, nickname, avatar, use_time: durationText(result!.seconds) }
    })

const onlineEvent = ({ match_id }: Fields) => {
  const event = eventOf(Number(match_id))
  return event.kind === 'online' ? event : refuse('活动不存在')
}

/** Finding an online marathon, and its ranking. */
export default endpoints({
  'GET /api/om/index/category': () => [
    ...eventCategories
      .filter(({ online }) => online)
      .map(({ id, title }) => ({ id, title, type: id, cover: photoUrl(`${eventsIn(id).at(-1)!.photo}-wide`) })),
    WALKS,
  ],
  'GET /api/om/index/coopUnit': () =>
    organisations.slice(0, 4).map(({ id, icon, name }) => ({
      id,
      logo: photoUrl(`goods-${icon}`),
      title: name,
      remark: ['赛事指导', '路线设计', '志愿服务', '完赛奖牌'][id % 4],
    })),
  'POST /api/om/Match/list': ({ user, fields }) => {
    const rows = eventsIn(Number(fields.cate_id)).toSorted((a, b) => b.end.getTime() - a.end.getTime())
    return paged(
      rows.map(event => rowOf(event, user)),
      fields,
    ).data
  },
  'POST /api/v1/kvra/Online_Marathon/list2': ({ user }) =>
    events.filter(({ kind }) => kind === 'puzzle').map(event => rowOf(event, user)),
  'GET /api/v1/walk/Walking/walkList': ({ request, fields }) =>
    paged(
      events
        .filter(({ kind }) => kind === 'walk')
        .map(({ id, title, photo: name }) => ({
          id,
          title,
          cover: photoUrl(`${name}-wide`),
          homepage_url: new URL('/h5/walk', request.url).href,
          cover_page: '',
        })),
      fields,
    ),
  'POST /api/om/Match/detail': ({ user, fields }) => detailOf(onlineEvent(fields), user),
  'GET /api/om/Match/rank': ({ user, fields }) => {
    const event = onlineEvent(fields)
    const rows = rankingOf(event)
    const own = rows.find(({ person }) => person === user.id)
    const { nickname, avatar } = user
    return {
      list: paged(rows, fields, 20),
      userinfo: own ?? { rank: 0, nickname, avatar, use_time: 0 },
      rank_show_limit: RANKING_ROWS,
    }
  },
  'POST /api/om/Cert/mycert': ({ user, fields }) => {
    const entry = entryOf(user.id, Number(fields.match_id))
    const { image } = certificatesOf(user.id).find(({ id }) => id === entry?.id) ?? refuse('还没有证书')
    return replyWithBody({ code: 1, msg: '', image })
  },
})
