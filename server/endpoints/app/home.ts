import { endpoints, open, paged, photoUrl, refuse } from '../../api'
import { districts } from '../../data/city'
import { communities } from '../../data/people/communities'
import { announcements, posters } from '../../data/content'
import { dayText, inDays } from '../../data/dates'
import { effortsOf, sumOf } from '../../data/training/efforts'
import { events } from '../../data/events/events'
import { people, type Person } from '../../data/people/people'

const faceOf = ({ id, avatar, nickname }: Person) => ({ id, avatar, nickname })
const DISTRICT_VIEWS = ['river-dawn', 'track-day', 'hills-spring', 'road-dusk', 'hills-day', 'river-day']

export default endpoints({
  'POST /api/home/sprots_wenan': open(() => ({ remark: '动起来，Quenlo' })),
  'POST /api/home/notic_list': open(() => announcements.map(({ id, title }) => ({ id, title }))),
  'POST /api/home/notic_detial': open(
    ({ fields }) => announcements.find(({ id }) => id === Number(fields.id)) ?? refuse('公告不存在'),
  ),
  'GET /api/v1/kvra/banner/list': open(({ fields: { position = '1' } }) =>
    posters
      .filter(poster => poster.position === Number(position))
      .map(({ name, title, url, event }, index) => ({
        id: index + 1,
        title,
        cover: photoUrl(name),
        img: photoUrl(name),
        islink: '1',
        link_type: Number(event?.kind === 'walk'),
        url,
        activity_ispass: Number(!!event?.meeting?.password),
        activity_id: event?.id,
      })),
  ),

  'POST /api/home/activity_ranking': open(() =>
    communities.map(({ title, meetings }) => ({ name: title, num: meetings })).sort((a, b) => b.num - a.num),
  ),
  'GET /api/v1/kvra/Leaderboard/list': open(({ user, fields }) => {
    const month = inDays(-29).getTime()
    const figures = new Map(
      people.map(({ id }) => {
        const { seconds, kcal } = sumOf(effortsOf(id, month))
        return [id, fields.status === 'time' ? Math.round(seconds / 3600) : kcal]
      }),
    )
    const figure = ({ id }: Person) => figures.get(id) ?? 0
    const active = people.filter(person => figure(person) > 0)
    // Type 2 with an area ranks the districts. The home tab sends type 2 without an area, and wants the users ranked.
    const isTotal = fields.type === '2' && !!fields.area
    const rows = isTotal
      ? districts.map(({ name }, at) => ({
          id: at + 1,
          avatar: photoUrl(DISTRICT_VIEWS[at]!),
          nickname: name,
          calories: active.filter(({ area }) => area === name).reduce((sum, person) => sum + figure(person), 0),
        }))
      : active
          .filter(({ area }) => fields.type !== '1' || area === fields.area)
          .map(person => ({ ...faceOf(person), calories: figure(person) }))
    rows.sort((a, b) => b.calories - a.calories)
    const place = rows.findIndex(row => (isTotal ? row.nickname === user?.area : row.id === user?.id))
    const mine = rows[place] ?? (user && { ...faceOf(user), calories: figure(user) })
    return { data: paged(rows, fields), achievement: mine && { ...mine, achievement: place + 1 } }
  }),

  'GET /api/v1/walk/Walking/walkingDetails': open(({ fields, request }) => {
    const event = events.find(({ id }) => id === Number(fields.id)) ?? refuse('活动不存在')
    return {
      ifshare: 1,
      share_title: event.title,
      share_wenan: `${dayText(event.start)}，${event.place}集合`,
      share_icon: photoUrl(event.photo),
      share_link: new URL(`/h5/walk?id=${event.id}`, request.url).href,
    }
  }),
})
