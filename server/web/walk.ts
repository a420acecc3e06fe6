import { html } from 'hono/html'
import { photoUrl } from '../api'
import { dayText } from '../data/dates'
import type { CityEvent } from '../data/events/events'
import { orderText } from '../data/shop/payments'
import type { Person } from '../data/people/people'
import { trees } from '../data/events/trees'
import { pageLayout, linkRows, type LinkRow } from './layout'

const THANKS = '谢谢你，树苗已经记在你名下'

/** The rows of the page, each with the message that it sends to the app. */
const rowsOf = ({ id, photo: name }: CityEvent, person = 0): LinkRow[] => [
  { text: '加入日历', note: '到时候手机会提醒你', message: { action: 'downloadFile', url: `/h5/calendar/${id}.ics` } },
  {
    text: '出发前热身一分钟',
    note: '对着镜头跟练开合跳',
    message: {
      action: 'toSport',
      storage: { modelGoalTime: '01:00' },
      url: '/pages/PoseAICode/jump3-0?model=0&type=0',
    },
  },
  {
    text: '附近的体育线路',
    note: '不想等到那天，现在就去',
    message: { action: 'navigateTo', url: '/pages/SportsRoute/index' },
  },
  {
    text: '为步道认种一棵树',
    note: trees.has(person, id) ? THANKS : '10 元，种在木梯旁',
    message: { action: 'evensPay', data: { data: orderText('为步道认种一棵树', 10, () => trees.plant(person, id)) } },
  },
  {
    text: '邀请朋友一起走',
    note: '发给朋友，或发到动态',
    message: { action: 'share', parmar: { summary: '周末一起去走走？', imageUrl: photoUrl(name) } },
  },
]

export const walkPage = (event: CityEvent, user?: Person) =>
  pageLayout(
    event.title,
    html` <img src="${photoUrl(`${event.photo}-wide`)}" alt="" />
      <h1>${event.title}</h1>
      <p>${dayText(event.start)} 出发<br />${event.place}集合，全程 ${event.distance} 公里</p>
      ${linkRows(rowsOf(event, user?.id))}
      <script>
        function msgFromUniapp({ type }) {
          const note = document.querySelector('[data-message*=evensPay] small')
          note.textContent = type === 'payTypeOk' ? '${THANKS}' : '没有付款，随时可以再来'
        }
      </script>`,
  )
