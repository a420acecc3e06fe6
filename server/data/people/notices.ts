import { inDays } from '../dates'
import { hasBlockBetween } from './follows'
import { wantsNotice, sampleUsers } from './people'

/** Somebody who asks to join a community. */
export interface JoinRequest {
  community: number
  person: number
  reason: string
  state: 'open' | 'accepted' | 'refused'
}

/** What the city or a community tells one person. */
export interface Notice {
  id: number
  /** Id of the person who gets the notice. */
  person: number
  /** Id of the person whom the notice is about, if any. */
  from?: number
  title: string
  content: string
  time: Date
  isRead: boolean
  /** The president and the vice-presidents share one request, so that only one of them has to decide. */
  request?: JoinRequest
}

/** A comment on somebody's post, an answer to their comment, or a like of either. */
export interface Interaction {
  id: number
  person: number
  from: number
  post: number
  /** The comment that was written, or liked. */
  comment?: number
  kind: 'comment' | 'answer' | 'like'
  time: Date
  isRead: boolean
}

export const notices: Notice[] = []
export const interactions: Interaction[] = []
let lastId = 0

/** A person's notices, the newest first. */
export const noticesOf = (person: number) =>
  notices
    .filter(notice => notice.person === person && !hasBlockBetween(person, notice.from ?? 0))
    .sort((a, b) => b.time.getTime() - a.time.getTime())
export const interactionsOf = (person: number) =>
  interactions
    .filter(interaction => interaction.person === person && !hasBlockBetween(person, interaction.from))
    .sort((a, b) => b.time.getTime() - a.time.getTime())

export const unreadCount = (things: { isRead: boolean }[]) => things.filter(({ isRead }) => !isRead).length
export const markRead = (things: { isRead: boolean }[]) => things.forEach(thing => (thing.isRead = true))

/** Functions that send a notice at once to a phone that is connected. */
export const noticeSenders: ((person: number, title: string) => void)[] = []

export function notify(person: number, notice: Pick<Notice, 'title' | 'content'> & Partial<Notice>) {
  for (const pass of noticeSenders) pass(person, notice.title)
  notices.push({ time: new Date(), isRead: false, ...notice, id: ++lastId, person })
}

/** Notifies a person of a comment, an answer or a like by somebody else, unless they have turned such notices off. */
export function addInteraction(
  person: number,
  heard: Omit<Interaction, 'id' | 'person' | 'time' | 'isRead'> & Partial<Interaction>,
) {
  if (person !== heard.from && wantsNotice(person, heard.kind === 'like' ? 'isfabulous' : 'iscomments'))
    interactions.push({ time: new Date(), isRead: false, ...heard, id: ++lastId, person })
}

/** Removes notices of a like that was taken back. */
export function removeInteraction(forgotten: (interaction: Interaction) => boolean) {
  for (const interaction of interactions.filter(forgotten)) interactions.splice(interactions.indexOf(interaction), 1)
}

const { qing } = sampleUsers
notify(qing.id, {
  title: '完赛证书已发放',
  content: '<p>恭喜你跑完秋日江岸线上10公里，证书在“我的 - 证书”里。</p>',
  time: inDays(-37, '10:00'),
  isRead: true,
})
notify(qing.id, {
  title: '冬季半程马拉松：领物时间',
  content: '<p>抽签后，中签的选手请按预约的时间，凭身份证到望潮桥南领取参赛包。</p>',
  time: inDays(-1, '16:30'),
})
notify(qing.id, {
  title: '学府羽毛球馆提醒',
  content: '<p>你预订了明天的场地，请提前十分钟到场，在前台出示二维码。</p>',
  time: inDays(0, '0:05'),
})
