import { refuse } from '../../refusal'
import { communityOf } from './communities'
import { inDays, minutesAfter } from '../dates'
import { refuseIfBlocked } from './follows'
import { notify } from './notices'
import { sampleUsers } from './people'
import { nextId } from '../ids'
import { recordsOfPeople } from '../records'

/** A person or a community that looks for an opponent. */
export interface Challenge {
  id: number
  theme: string
  /** Name of the venue where two people play or, if a community looks for an opponent, name of the community. */
  title: string
  start: Date
  end: Date
  person: number
  community?: number
  phone: string
  words: string
  opponent?: { person: number; phone: string; words: string }
}

export const challenges = recordsOfPeople<Challenge>()

/** A challenge without an opponent fails at its end, not at its start. So one that has begun can still be accepted. */
export const stateOfChallenge = ({ opponent, end }: Challenge) =>
  opponent ? 'taken' : end > new Date() ? 'open' : 'failed'

export function addChallenge(wanted: Omit<Challenge, 'id' | 'opponent'>) {
  const { title, theme, phone, start, end } = wanted
  if (!title) refuse('请选择场地')
  if (!theme) refuse('请输入约战主题')
  if (!/^1\d{10}$/.test(phone)) refuse('请输入正确的联系电话')
  if (!(end > start)) refuse('结束时间要晚于开始时间')
  if (start < inDays(0)) refuse('开始时间已过')
  const made = { ...wanted, id: nextId(challenges) }
  challenges.push(made)
  return made
}

export function answerChallenge(id: number, person: number, phone: string, words: string) {
  const found = challenges.find(challenge => challenge.id === id) ?? refuse('约战不存在')
  if (found.person === person) refuse('本人不可申请本人约战')
  refuseIfBlocked(person, found.person)
  if (stateOfChallenge(found) !== 'open') refuse(found.opponent ? '已有对手应战' : '约战已结束')
  found.opponent = { person, phone, words }
  notify(found.person, { from: person, title: '约战', content: `您的约战“${found.theme}”有对手应战了` })
}

/**
 * Takes a person out of their matches that aren't over yet, or only out of those with `other`. The opponent is
 * notified.
 */
export function withdrawFromChallenges(person: number, other?: number) {
  for (const challenge of challenges) {
    const { opponent, end, theme } = challenge
    if (!opponent || end <= new Date()) continue
    const two = [challenge.person, opponent.person]
    const left = two.find(one => one !== person)!
    if (!two.includes(person) || (other ?? left) !== left) continue
    challenge.opponent = undefined
    notify(left, { title: '约战', content: `约战“${theme}”的对手不能来了` })
  }
}

const { qing, zhe, ke, man } = sampleUsers
const addSampleChallenge = (
  start: Date,
  theme: string,
  title: string,
  person: number,
  words: string,
  community?: number,
) =>
  challenges.push({
    ...{ id: challenges.length + 1, theme, title, person, words, community, phone: '13800138000' },
    ...{ start, end: minutesAfter(start, 120) },
  })

addSampleChallenge(inDays(-2, '6:30'), '清晨爬坡', '栖云山步道驿站', zhe.id, '只爬坡，不下坡')
addSampleChallenge(inDays(-4, '19:00'), '夜场网球单打', '白鹭洲网球场', qing.id, '一盘定胜负')
addSampleChallenge(inDays(5, '19:00'), '社群羽毛球对抗', communityOf(1).title, man.id, '混双优先', 1)
addSampleChallenge(inDays(1, '19:00'), '五公里谁先到', '澄湖公园东门', zhe.id, '配速五分以内')
addSampleChallenge(inDays(3, '19:00'), '半场三对三', '鹭洲体育中心', ke.id, '输的请喝水')
challenges[1]!.opponent = { person: man.id, phone: '13800138002', words: '我带球' }
