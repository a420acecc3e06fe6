import { endpoints, open, paged, photo, refuse } from '../frame'
import { world } from '../world'
import { dayText } from '../world/dates'
import type { Person } from '../world/people'

/** What stands where, and the page of the app or the web page that it leads to. */
const BANNERS: Record<string, { poster: string; url: string }[]> = {
  1: [
    { poster: 'half-marathon', url: '/pages/onlineMarathon/onlineMarathon' },
    { poster: 'morning-hike', url: '/h5/walk?3' },
  ],
  5: [{ poster: 'night-run', url: '/pages/game/active' }],
}

export default endpoints({
  'POST /api/home/sprots_wenan': open(() => ({ remark: '动起来，Quenlo' })),
  'POST /api/home/notic_list': open(() => world.notices.map(({ id, title }) => ({ id, title }))),
  'POST /api/home/notic_detial': open(
    ({ fields }) => world.notices.find(({ id }) => id === Number(fields.id)) ?? refuse('公告不存在'),
  ),
  'GET /api/v1/kvra/banner/list': open(({ fields: { position = '1' } }) =>
    (BANNERS[position] ?? []).map(({ poster, url }, index) => ({
      id: index + 1,
      title: world.posters.find(({ name }) => name === poster)?.title,
      cover: photo(poster),
      img: photo(poster),
      islink: '1',
      link_type: url.startsWith('/pages/') ? 0 : 1,
      url,
    })),
  ),

  'POST /api/home/activity_ranking': open(() =>
    world.communities.map(({ title, meetings }) => ({ name: title, num: meetings })).sort((a, b) => b.num - a.num),
  ),
  'GET /api/v1/kvra/Leaderboard/list': open(({ user, fields }) => {
    const isTime = fields.status === 'time'
    const figure = (person: Person) => (isTime ? person.hours : person.calories)
    const isDistrict = fields.type === '1'
    const people = world.people
      .filter(person => figure(person) > 0 && (!isDistrict || person.area === fields.area))
      .sort((a, b) => figure(b) - figure(a))
    const row = (person: Person) => {
      const { id, avatar, nickname } = person
      return { id, avatar, nickname, calories: figure(person) }
    }
    return {
      data: paged(people.map(row), fields),
      achievement: user && { ...row(user), achievement: people.indexOf(user) + 1 || '未上榜' },
    }
  }),

  'GET /api/v1/walk/Walking/walkingDetails': open(({ fields, request }) => {
    const event = world.events.find(({ id }) => id === Number(fields.id)) ?? refuse('活动不存在')
    return {
      ifshare: 1,
      share_title: event.title,
      share_wenan: `${dayText(event.start)}，${event.place}集合`,
      share_icon: photo(event.photo),
      share_link: new URL(`/h5/walk?id=${event.id}`, request.url).href,
    }
  }),

  // Nobody left a walk or a race unfinished, and no activity asks for a password or days in a row.
  'GET /api/v2/Outdoor/saveCoordinate': () => ({ time: 0, step: 0, walk_type: '', match_id: '' }),
  'POST /api/v2/Outdoor/saveHistory': () => refuse('没有未完成的徒步'),
  'GET /api/v1/Activity/detail': () => refuse('活动不存在'),
  'GET /addons/match/Player/matchInfo': () => refuse('暂无进行中的赛事'),
})
