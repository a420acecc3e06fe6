import { expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { useChatRoom, type Said } from './chat-room'

vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))

/** A server that keeps a talk and answers pages of three. */
function talkOf(texts: string, unsent?: Said[]) {
  const kept: Said[] = [...texts].map((text, at) => ({
    key: `${at}`,
    isOwn: at % 2 === 0,
    user: at % 2,
    avatar: '',
    text,
  }))
  const keep = (line: Said) => {
    const key = String(kept.length)
    kept.push({ ...line, key, state: undefined })
    return key
  }
  const load = async (page: number) => {
    const end = Math.max(0, kept.length - 3 * (page - 1))
    return { lines: kept.slice(Math.max(0, end - 3), end), isFirst: end <= 3 }
  }
  const send = vi.fn(async (line: Said): Promise<string | undefined> => keep(line))
  return { kept, keep, send, room: useChatRoom({ load, send, unsent }) }
}
const write = (text: string): Said => ({ isOwn: true, user: 0, avatar: '', text })
const texts = (lines: Said[]) => lines.map(({ text }) => text).join('')

it('goes back to the first line, each once, while people talk on', async () => {
  const { room, keep } = talkOf('abcdefgh')
  await room.older()
  expect(texts(room.lines)).toBe('fgh')
  for (const text of 'xyz') await room.say(write(text))
  keep({ ...write('!'), isOwn: false })
  await room.older()
  expect(texts(room.lines)).toBe('defghxyz')
  await room.older()
  await room.older()
  expect([texts(room.lines), room.complete]).toEqual(['abcdefghxyz', true])
})

it('says what did not go out, and sends it again only if the server lacks it', async () => {
  const { room, kept, keep, send } = talkOf('好吗')
  await room.older()
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  await room.say(write('好'))
  expect(room.lines[2].state).toBe('failed')
  await room.again(room.lines[2])
  expect([texts(kept), room.lines[2].state]).toEqual(['好吗好', undefined])

  send.mockImplementationOnce(async line => {
    keep(line)
    throw new HttpFailure('request:fail')
  })
  await room.say(write('走'))
  await room.again(room.lines[3])
  expect([texts(kept), room.lines[3].state, room.lines[3].key]).toEqual(['好吗好走', undefined, '3'])
})

it('after a reload still holds what did not go out, but not what did', async () => {
  const unsent = [
    { ...write('来'), after: '1' },
    { ...write('好'), after: '1' },
  ]
  const { room, kept } = talkOf('好吗来', unsent)
  await room.older()
  expect(room.lines.map(({ text, state }) => text + (state ?? ''))).toEqual(['好', '吗', '来', '好failed'])
  await room.again(room.lines[3])
  expect(texts(kept)).toBe('好吗来好')
})
