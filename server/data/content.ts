import type { Scene } from '../../drawing/scene'
import { PEOPLE } from '../../drawing/people'
import { dayText, inDays } from './dates'
import { eventOf, type CityEvent } from './events/events'

const [marathon, night, hike, campus, river] = [eventOf(1), eventOf(2), eventOf(3), eventOf(12), eventOf(15)]

export const paragraphs = (...texts: string[]) => texts.map(text => `<p>${text}</p>`).join('')

/** Announcements whose titles scroll past on the home tab. */
export const announcements = [
  {
    id: 1,
    title: '半马当天望潮桥至东屿 6:00 起封路',
    remark: paragraphs(
      `${dayText(marathon.start)} 起跑。望潮大道、鸢江南路和东屿大道 6:00 至 11:30 禁止机动车通行，公交改走环城路。`,
      '沿线居民出行请走槐荫路。谢谢你让一让，也欢迎你出来鼓掌。',
    ),
  },
  {
    id: 2,
    title: '望潮游泳馆周一换水，周二照常开放',
    remark: paragraphs('望潮游泳馆每月第三个周一换水，当天闭馆。已经预约的场次自动顺延一天，也可以在预约记录里取消。'),
  },
  {
    id: 3,
    title: '栖云山北坡木梯维修，请走左侧岔路',
    remark: paragraphs('北坡第二个岔路口右侧木梯正在更换，预计本月底恢复。请走左侧山路，多出约四百米。'),
  },
]

export const news = [
  {
    id: 1,
    title: '鸢江两岸绿道全线贯通，可以一口气跑三十公里',
    photo: 'river-dawn-jog-zhe-wide-2',
    time: inDays(-1, '10:00'),
    content: paragraphs(
      '从环城路桥到江口公园，鸢江南北两岸的绿道本周全部接通，来回正好三十公里。',
      '沿途每两公里有一处饮水点和储物柜，夜里路灯亮到十一点。',
    ),
  },
  {
    id: 2,
    title: '冬季半马备赛：最后一周怎么跑',
    photo: 'track-day-sprint-man-wide-4',
    time: inDays(-2, '10:00'),
    content: paragraphs(
      '阿岳教练的建议很短：少跑，早睡，不试新鞋。',
      '赛前三天每天慢跑不超过五公里，把跑量留给周日。早饭吃平时吃的东西，提前两小时吃完。',
    ),
  },
  {
    id: 3,
    title: '十二处学校操场周末向市民开放',
    photo: 'track-spring-jog-lu-wide-6',
    time: inDays(-3, '10:00'),
    content: paragraphs('周六周日 7:00 至 18:00，凭电子码入场。名单见“体育场地”。'),
  },
  {
    id: 4,
    title: '在家也能练：跟着镜头做深蹲',
    photo: 'room-day-squat-yue-wide-3',
    time: inDays(-4, '10:00'),
    content: paragraphs('把手机放在两米外，让镜头看得到全身，剩下的交给它数。'),
  },
]

export const videoCategories = [
  { id: 1, title: '热身拉伸' },
  { id: 2, title: '动作要领' },
  { id: 3, title: '路线实拍' },
]

export const videos = [
  {
    id: 1,
    title: '跑前五分钟，动态热身',
    photo: 'track-dawn-lunge-man-wide-4',
    video: 'exercises/shoulderKnee',
    watched: 2316,
    category: 1,
    content: '高抬腿、后踢腿、弓步转体，各二十下。身体热了再出发，第一公里会轻松很多。',
  },
  {
    id: 2,
    title: '栖云山徒步路线实拍',
    photo: 'hills-spring-walk-ye-wide-8',
    video: 'hike',
    watched: 1874,
    category: 3,
    content: '从步道驿站上山，经木梯和观景台，从南坡下来，全程十二公里，三小时左右。',
  },
  {
    id: 3,
    title: '深蹲三个常见错误',
    photo: 'room-day-squat-yue-wide-5',
    video: 'exercises/shoulderKnee3',
    watched: 1520,
    category: 2,
    content: '膝盖内扣、脚跟离地、先弯腰再屈膝。对着镜头练，一眼就能看出来。',
  },
  {
    id: 4,
    title: '一分钟跳绳入门',
    photo: 'track-day-jump-yuan-wide-7',
    video: 'exercises/jump6',
    watched: 1208,
    category: 2,
    content: '手腕摇绳，前脚掌落地，离地两三厘米就够。先连续跳十个，再加到五十个。',
  },
  {
    id: 5,
    title: '环东屿骑行指南',
    photo: 'road-dusk-ride-gu-wide-4',
    video: 'ride',
    watched: 967,
    category: 3,
    content: '环岛二十六公里，灯塔广场出发，顺时针骑海在右手边。北岸风大，带件外套。',
  },
  {
    id: 6,
    title: '羽毛球步法：先把脚走对',
    photo: 'hall-day-lunge-he-wide-6',
    video: 'badminton',
    watched: 845,
    category: 2,
    content: '从中场出发，两步到网前，三步到底线。不拿球拍，先走一百遍。',
  },
]

/** A banner of the home tab: a picture with text on its plain side. */
export interface Poster {
  name: string
  /** 1 at the top of the home tab, 5 between its cards. */
  position: 1 | 5
  scene: Scene & { width: number; height: number; calm: string }
  title: string
  /** The page that the banner opens, in the app or on the web. */
  url: string
  /** The event that the banner advertises; undefined if it leads to a list of several events. */
  event?: CityEvent
  figure?: [value: string, unit: string]
  line: string
}

/** By kind of event: the address of the event's page. The event's id is added at the end. */
const EVENT_PAGES: Partial<Record<CityEvent['kind'], string>> = {
  match: '/pages/game/game_detail?id=',
  meeting: '/pages/sportsmeeting/detail?id=',
  steps: '/pages/marathon/city?id=',
  walk: '/h5/walk?',
}
const about = (event: CityEvent) => ({ event, title: event.title, url: `${EVENT_PAGES[event.kind]}${event.id}` })

const { zhe, man, ye, gu, qing, yuan, ke } = PEOPLE

/** The banners of the home tab. */
export const posters: Poster[] = [
  {
    name: 'half-marathon',
    position: 1,
    scene: {
      width: 343,
      height: 170,
      place: 'road',
      tone: 'day',
      seed: 5,
      calm: '#0b49d8',
      people: [
        { ...ye, pose: 'run', x: 0.91, size: 0.6, ground: 0.88 },
        { ...zhe, pose: 'sprint', x: 0.73, size: 0.78, ground: 0.95 },
      ],
    },
    ...about(marathon),
    figure: [String(marathon.distance), '公里'],
    line: `${dayText(marathon.start)} 起跑`,
  },
  {
    name: 'morning-hike',
    position: 1,
    scene: {
      width: 343,
      height: 170,
      place: 'hills',
      tone: 'spring',
      seed: 8,
      calm: '#0a6b56',
      people: [
        { ...qing, pose: 'walk', x: 0.9, size: 0.66, ground: 0.9 },
        { ...ye, pose: 'walk', x: 0.74, size: 0.76, ground: 0.95 },
      ],
    },
    ...about(hike),
    figure: [String(hike.distance), '公里'],
    line: `${dayText(hike.start)} 出发`,
  },
  {
    name: 'campus-week',
    position: 1,
    scene: {
      width: 343,
      height: 170,
      place: 'track',
      tone: 'dusk',
      seed: 4,
      calm: '#3b2aa0',
      people: [
        { ...yuan, pose: 'skip', x: 0.9, size: 0.62, ground: 0.88 },
        { ...ke, pose: 'skip', x: 0.74, size: 0.76, ground: 0.95 },
      ],
    },
    ...about(campus),
    figure: ['1', '分钟跳绳'],
    line: '在校生凭密码参加',
  },
  {
    name: 'races',
    position: 5,
    scene: {
      width: 343,
      height: 116,
      place: 'road',
      tone: 'spring',
      seed: 7,
      calm: '#0a6b56',
      people: [
        { ...ye, pose: 'run', x: 0.68, size: 0.76, ground: 0.94 },
        { ...gu, pose: 'ride', x: 0.87, size: 0.78, ground: 0.96 },
      ],
    },
    title: '全城赛事',
    url: '/pages/game/games',
    line: '跑步、越野、骑行和篮球',
  },
  {
    name: 'night-run',
    position: 5,
    scene: {
      width: 343,
      height: 116,
      place: 'river',
      tone: 'dusk',
      seed: 3,
      calm: '#3b2aa0',
      people: [
        { ...man, pose: 'jog', x: 0.7, size: 0.76, ground: 0.94 },
        { ...gu, pose: 'run', x: 0.88, size: 0.78, ground: 0.96 },
      ],
    },
    ...about(night),
    line: dayText(night.start),
  },
  {
    name: 'activities',
    position: 5,
    scene: {
      width: 343,
      height: 116,
      place: 'track',
      tone: 'dawn',
      seed: 2,
      calm: '#0b49d8',
      people: [
        { ...yuan, pose: 'skip', x: 0.7, size: 0.76, ground: 0.94 },
        { ...zhe, pose: 'jog', x: 0.88, size: 0.78, ground: 0.96 },
      ],
    },
    title: '全民活动',
    url: '/pages/game/active',
    line: '运动会、线上跑、志愿者',
  },
  {
    name: 'river-walk',
    position: 5,
    scene: {
      width: 343,
      height: 116,
      place: 'river',
      tone: 'spring',
      seed: 6,
      calm: '#0a6b56',
      people: [
        { ...qing, pose: 'walk', x: 0.7, size: 0.76, ground: 0.94 },
        { ...ke, pose: 'walk', x: 0.88, size: 0.78, ground: 0.96 },
      ],
    },
    ...about(river),
    line: '一百千卡，向前一站',
  },
]

const agreement = (title: string, ...sections: [heading: string, text: string][]) =>
  `<h2>${title}</h2>` + sections.map(([heading, text]) => `<h3>${heading}</h3><p>${text}</p>`).join('')

/** Agreements and other long texts, by the id with which pages load them. */
export const agreements: Record<string, { title: string; content: string }> = {
  9: {
    title: '用户协议',
    content: agreement(
      'Quenlo体育用户协议',
      [
        '一、服务',
        'Quenlo体育帮助市民记录运动、预约场地、报名赛事、结识同伴。基本服务免费，收费项目在付款前写明价格。',
      ],
      [
        '二、账号',
        '一个手机号对应一个账号。请保管好密码和验证码；他人使用你的账号产生的后果由你承担，除非是我们的过错。',
      ],
      [
        '三、内容',
        '你发布的文字、图片和路线仍归你所有。请不要发布违法、伤害他人或侵犯他人隐私的内容，我们会删除并可能停用账号。',
      ],
      ['四、运动安全', '请量力而行。应用给出的数据和建议不能代替医生的意见；身体不适时请立即停止运动。'],
      ['五、注销', '你可以随时在“设置 - 账号 - 注销账号”中注销。注销后记录、积分和未使用的权益无法恢复。'],
    ),
  },
  8: {
    title: '隐私政策',
    content: agreement(
      'Quenlo体育隐私政策',
      [
        '一、我们收集什么',
        '手机号用于登录；位置用于记录跑步、徒步和骑行；相机用于动作识别和上传照片；实名信息仅用于赛事报名和需要核验身份的服务。',
      ],
      ['二、怎样使用', '只用于你选择的功能。动作识别在手机上完成，画面不会上传，除非你自己保存并提交录像。'],
      ['三、与谁共享', '赛事主办方会收到你的报名信息。未经你的同意，我们不向其他人提供你的个人信息。'],
      ['四、你的权利', '你可以随时查看、更正或删除自己的信息，也可以在手机设置中收回相机、麦克风和位置权限。'],
    ),
  },
  cancel: {
    title: '注销协议',
    content: agreement(
      '注销协议',
      ['注销前', '请先用完积分、卡券和余额，取消未开始的预约和报名。'],
      ['注销后', '账号、运动记录、动态和奖章会被删除，无法恢复。依法需要保存的订单信息除外。'],
    ),
  },
}

/** Frequently asked questions. */
export const questions = [
  [
    '跑步时为什么没有记录到路线？',
    '请在手机设置里允许浏览器使用定位，跑步时保持应用在屏幕上。室内、高楼之间和隧道里信号较弱，路线会断开，里程仍按走过的路计算。',
  ],
  [
    '线上马拉松的成绩什么时候出来？',
    '跑完规定里程后长按结束，成绩会自动上传，几秒钟后就能在“我的 - 赛事”里看到。没有网络时成绩留在手机里，有网络后自动补传。',
  ],
  ['怎样取消场地预订？', '在“我的 - 订单”里打开这笔订单。开场前24小时可全额退款，24小时以内请直接联系场馆。'],
  [
    '报名赛事后还能退赛吗？',
    '在退赛截止时间之前，可以在赛事订单里退赛，费用原路退回。每场赛事的截止时间写在报名页上。',
  ],
  ['AI训练数得不准怎么办？', '把手机立在两米外，让镜头看得到全身，背后不要有其他人。光线暗的时候先开灯。'],
  ['奖章是怎样得到的？', '累计里程、连续打卡、完成赛事和挑战都会得到奖章。在“我的 - 奖章”里可以看到每一枚的条件。'],
  ['卡路里银行里的积分能做什么？', '运动消耗的千卡可以兑换积分，积分可以在商城和部分场馆抵用。'],
  [
    '手机号换了，账号怎么办？',
    '在“设置 - 账号”里点手机号，先验证原来的号码，再绑定新号码。原号码已经停用时，请致电客服。',
  ],
  [
    '怎样加入或创建一个社群？',
    '在“发现”里打开“社群”，可以申请加入；在“我的社群”右上角可以创建自己的社群，填好名称、标签和地点即可。',
  ],
  ['怎样注销账号？', '在“设置 - 账号 - 注销账号”里按提示操作。注销后运动记录、动态和奖章都会删除，无法恢复。'],
].map(([title = '', content = ''], at) => ({ id: at + 1, title, content }))
