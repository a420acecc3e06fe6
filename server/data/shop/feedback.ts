import { refuse } from '../../refusal'
import { inDays, unixSeconds } from '../dates'
import { recordsOfPeople } from '../records'
import { personOf, sampleUsers } from '../people/people'
import { goods } from './goods'
import { shops } from './shops'

/** A message from a user to the shop's staff. Lists of such messages begin with the latest. */
interface Message {
  id: number
  person: number
  content: string
  images: string[]
  createtime: number
  /** The staff's reply. */
  reply: string
}
interface Feedback extends Message {
  score: number
  contact: string
}
interface Complaint extends Message {
  /** What the complaint is about: 0 a person, 1 goods, 2 a shop. */
  type: number
  about: number
  /** Why the user complains: an index in the app's list of 14 reasons. */
  reason: number
}

const { qing } = sampleUsers
export const feedbacks = recordsOfPeople<Feedback>({ outliveAccount: true })
feedbacks.push({
  id: 1,
  person: qing.id,
  content: '购物车里改数量时，手指要点两次才有反应。',
  images: ['/uploads/ware-shoe-coral.png'],
  createtime: unixSeconds(inDays(-12, '21:06')),
  reply: '已经在新版里修好了，谢谢你告诉我们。',
  score: 4,
  contact: '',
})
export const complaints = recordsOfPeople<Complaint>({ outliveAccount: true })
complaints.push({
  id: 1,
  person: qing.id,
  content: '说好第二天送到，等了五天。',
  images: [],
  createtime: unixSeconds(inDays(-30, '12:40')),
  reply: '店铺已补发运费券，并向你致歉。',
  type: 2,
  about: 1,
  reason: 7,
})

const REASON_COUNT = 14
const subjectFinders = [
  personOf,
  (id: number) => goods.find(row => row.id === id),
  (id: number) => shops.find(row => row.id === id),
]

type New<Row extends Message> = Omit<Row, 'id' | 'createtime' | 'reply'>
const addMessage = <Row extends Message>(rows: Row[], row: New<Row>) =>
  void rows.unshift({ ...row, id: rows.length + 1, createtime: unixSeconds(new Date()), reply: '' } as unknown as Row)

export const sendFeedback = (feedback: New<Feedback>) => addMessage(feedbacks, feedback)

export function complain(complaint: New<Complaint>) {
  const { type, about, reason, content } = complaint
  if (!subjectFinders[type]?.(about)) refuse('举报的对象不存在')
  if (!(reason >= 0 && reason < REASON_COUNT)) refuse('请选择举报理由')
  if (!content) refuse('请填写举报内容')
  addMessage(complaints, complaint)
}
