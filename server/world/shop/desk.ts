import type { ChatMessage } from '../../sockets/chat-frames'
import { seconds } from '../dates'
import { residents } from '../people/people'
import { articles } from './articles'

/** Who passes on what the service desk says. */
export const deskLines: ((person: number, message: ChatMessage) => void)[] = []

const help = articles.filter(({ type }) => type === 'help')
const machine: ChatMessage['form'] = { id: 93, avatar: '', name: '智能小蜜' }
const { lu } = residents
const clerk: ChatMessage['form'] = { id: lu.id, avatar: lu.avatar, name: '客服小鹿' }

/** Who talks with a person by now. */
const withClerk = new Set<number>()

type Said = ChatMessage['message']
const text = (text: string): Said => ({ type: 'text', content: { text } })
const suggest = (rows: typeof help): Said => ({
  type: 'list',
  content: rows.map(({ id, title }) => ({ id, title, keywords: title })),
})

function answerTo(person: number, { type = '', content }: Partial<NonNullable<Said>>): Said {
  const asked = type === 'text' ? String((content as { text?: string } | undefined)?.text ?? '').trim() : ''
  if (withClerk.has(person)) return text(type === 'text' ? '好的，我查一下，马上回复你。' : '收到，我看一下。')
  if (asked.includes('人工') || type !== 'text') {
    withClerk.add(person)
    return text('你好，我是小鹿，请说。')
  }
  const found = help.find(({ title }) => title === asked)
  if (found) return { type: 'article', content: { id: found.id, title: found.title, content: found.content } }
  return suggest(help.filter(({ title }) => asked && title.includes(asked.slice(0, 2))))
}

function say(person: number, id: number, message: Said) {
  const form = withClerk.has(person) ? clerk : machine
  const said: ChatMessage = { id, type: 'service', to_id: person, form, message, createtime: seconds(new Date()) }
  setTimeout(() => deskLines.forEach(pass => pass(person, said)), 600)
}

/** Somebody comes to the desk. */
export function greet(person: number) {
  withClerk.delete(person)
  say(person, 1, suggest(help.slice(0, 4)))
}

export const ask = (person: number, id: number, message: Partial<NonNullable<Said>>) =>
  say(person, id + 1, answerTo(person, message))
