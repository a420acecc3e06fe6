import type { ChatMessage } from '../../sockets/chat-frames'
import { unixSeconds } from '../dates'
import { sampleUsers } from '../people/people'
import { articles } from './articles'

/** Functions that send a message of support to a person's phones. */
export const supportSenders: ((person: number, message: ChatMessage) => void)[] = []

const help = articles.filter(({ type }) => type === 'help')
const robot: ChatMessage['form'] = { id: 93, avatar: '', name: '智能小蜜' }
const { lu } = sampleUsers
const clerk: ChatMessage['form'] = { id: lu.id, avatar: lu.avatar, name: '客服小鹿' }

/** Ids of people who now chat with a human, and no longer with the robot. */
const peopleWithClerk = new Set<number>()

type Said = ChatMessage['message']
const text = (text: string): Said => ({ type: 'text', content: { text } })
const suggest = (rows: typeof help): Said => ({
  type: 'list',
  content: rows.map(({ id, title }) => ({ id, title, keywords: title })),
})

function answerTo(person: number, { type = '', content }: Partial<NonNullable<Said>>): Said {
  const asked = type === 'text' ? String((content as { text?: string } | undefined)?.text ?? '').trim() : ''
  if (peopleWithClerk.has(person)) return text(type === 'text' ? '好的，我查一下，马上回复你。' : '收到，我看一下。')
  if (asked.includes('人工') || type !== 'text') {
    peopleWithClerk.add(person)
    return text('你好，我是小鹿，请说。')
  }
  const found = help.find(({ title }) => title === asked)
  if (found) return { type: 'article', content: { id: found.id, title: found.title, content: found.content } }
  return suggest(help.filter(({ title }) => asked && title.includes(asked.slice(0, 2))))
}

function say(person: number, id: number, message: Said) {
  const form = peopleWithClerk.has(person) ? clerk : robot
  const said: ChatMessage = { id, type: 'service', to_id: person, form, message, createtime: unixSeconds(new Date()) }
  setTimeout(() => supportSenders.forEach(pass => pass(person, said)), 600)
}

/** Begins a chat with support. The robot suggests some help articles. */
export function startSupportChat(person: number) {
  peopleWithClerk.delete(person)
  say(person, 1, suggest(help.slice(0, 4)))
}

export const askSupport = (person: number, id: number, message: Partial<NonNullable<Said>>) =>
  say(person, id + 1, answerTo(person, message))
