import { beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { effectScope } from 'vue'
import { Refusal } from '@/core/api/failures'
import { startSession } from '@/core/session/session'
import { HttpFailure } from '@/platform/http'
import { clearStorage } from '@/platform/storage'
import { useChatRoom, type ShownMessage } from './chat-room'
import { newShownMessage, prepareMessage } from './message'

vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
beforeEach(clearStorage)

/** Fakes a server that stores a chat, and sends it in pages of three messages. */
function chatOf(texts: string) {
  const kept: ShownMessage[] = [...texts].map((text, at) => ({
    key: `${at}`,
    isOwn: at % 2 === 0,
    user: at % 2,
    avatar: '',
    text,
  }))
  const keep = (line: ShownMessage) => {
    const key = String(kept.length)
    kept.push({ ...line, key, state: undefined })
    return key
  }
  const load = vi.fn(async (page: number) => {
    const end = Math.max(0, kept.length - 3 * (page - 1))
    return { lines: kept.slice(Math.max(0, end - 3), end), isFirst: end <= 3 }
  })
  const send = vi.fn(async (line: ShownMessage): Promise<string | undefined> => keep(line))
  const prepare = vi.fn<(line: ShownMessage) => Promise<void>>(async () => {})
  const pages = [effectScope()]
  const open = () => pages.at(-1)!.run(() => useChatRoom({ name: '7', load, prepare, send }))!
  /** Closes the chat's page, and opens it again. */
  async function reopen() {
    pages.at(-1)!.stop()
    await new Promise(setImmediate)
    pages.push(effectScope())
    return open()
  }
  onTestFinished(() => pages.at(-1)!.stop())
  return { kept, keep, load, prepare, send, open, reopen, room: open() }
}
const write = (text: string): ShownMessage => ({ isOwn: true, user: 0, avatar: '', text })
const texts = (lines: ShownMessage[]) => lines.map(({ text }) => text).join('')

it('loads every older message exactly once, even if new messages arrive', async () => {
  const { room, keep } = chatOf('abcdefgh')
  await room.older()
  expect(texts(room.lines)).toBe('fgh')
  for (const text of 'xyz') await room.say(write(text))
  keep({ ...write('!'), isOwn: false })
  await room.older()
  expect(texts(room.lines)).toBe('defghxyz!')
  await room.older()
  await room.older()
  expect([texts(room.lines), room.complete]).toEqual(['abcdefghxyz!', true])
})

it('shows new messages after the old ones, however many have arrived', async () => {
  const { room, keep } = chatOf('abcdef')
  await room.older()
  for (const text of '1234567') keep({ ...write(text), isOwn: false })
  for (let tries = 0; tries < 5; tries++) await room.older()
  expect(texts(room.lines)).toBe('abcdef1234567')
})

it('shows new messages between the old and the unsent ones, even if two old ones have crossed', async () => {
  const { room, keep, kept, send } = chatOf('ab')
  await room.older()
  for (const text of '甲乙') keep(write(text))
  for (const line of [kept[3], kept[2]]) room.hear(line)
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  await room.say(write('未'))
  keep(write('丙'))
  await room.catchUp()
  expect(texts(room.lines)).toBe('ab乙甲丙未')
})

it('loads the messages that arrived while the chat was closed or offline', async () => {
  const { room, keep } = chatOf('abcd')
  const hear = (texts: string) => [...texts].forEach(text => keep({ ...write(text), isOwn: false }))
  await room.older()
  hear('xy')
  await room.catchUp()
  expect(texts(room.lines)).toBe('bcdxy')
  hear('1234')
  await room.catchUp()
  expect(texts(room.lines)).toBe('234')
  await room.older()
  expect(texts(room.lines)).toBe('xy1234')
})

it('after a lost reply, shows every new message exactly once', async () => {
  const { room, kept, keep, send } = chatOf('abcd')
  await room.older()
  send.mockImplementationOnce(async line => {
    keep(line)
    throw new HttpFailure('request:fail')
  })
  await room.say(write('来'))
  for (const text of '1234') keep({ ...write(text), isOwn: false })
  for (const text of 'xyz') await room.say(write(text))
  await room.again(room.lines.find(({ state }) => state === 'failed')!)
  expect([texts(kept), texts(room.lines)]).toEqual(['abcd来1234xyz', 'bcd来1234xyz'])
})

it('marks a message that could not be sent, and resends it only if the servers don’t have it', async () => {
  const { room, kept, keep, send } = chatOf('好吗')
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

it('does not treat an unsent message as sent if an older one has the same text', async () => {
  const { room, send } = chatOf('好吗')
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  await room.say(write('好'))
  await room.older()
  expect(texts(room.lines)).toBe('好吗好')
})

it.each([
  ['was written offline', undefined],
  ['busy servers did not take', '系统繁忙'],
])('keeps a message that %s, even if an older one has the same text', async (_, words) => {
  const { room, load, send } = chatOf('好吗')
  load.mockRejectedValueOnce(new HttpFailure('request:fail', words))
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  await room.say(write('好')).catch(() => {})
  await room.older()
  expect(texts(room.lines)).toBe('好吗好')
})

it('resends an unsent message even if the servers already have another message with the same text', async () => {
  const { room: left, kept, keep, send, reopen } = chatOf('好吗')
  await left.older()
  send.mockImplementationOnce(async line => void keep(line))
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  for (const text of '嗯嗯') await left.say(write(text))

  const room = await reopen()
  await room.older()
  await room.again(room.lines[3])
  expect(texts(kept)).toBe('好吗嗯嗯')
})

it('a reopened chat marks only those messages as unsent that the servers don’t have', async () => {
  const { room: left, kept, keep, send, reopen } = chatOf('好吗')
  await left.older()
  send.mockImplementationOnce(async line => {
    keep(line)
    throw new HttpFailure('request:fail')
  })
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  for (const text of '来好') await left.say(write(text))

  const room = await reopen()
  await room.older()
  expect(room.lines.map(({ text, state }) => text + (state ?? ''))).toEqual(['好', '吗', '来', '好failed'])
  await room.again(room.lines[3])
  expect([texts(kept), texts((await reopen()).lines)]).toEqual(['好吗来好', ''])
})

it('keeps a picture that could not be uploaded, even if the next one has arrived', async () => {
  const { room: left, prepare, reopen } = chatOf('好吗')
  await left.older()
  prepare.mockRejectedValueOnce(new HttpFailure('request:fail'))
  for (const text of ['img', 'img']) await left.say(write(text))
  const room = await reopen()
  await room.older()
  expect(room.lines.map(({ text, state }) => text + (state ?? ''))).toEqual(['好', '吗', 'img', 'imgfailed'])
})

it('keeps a picture that did not arrive, even if the next one has', async () => {
  const { room: left, prepare, send, reopen } = chatOf('好吗')
  await left.older()
  prepare.mockImplementation(line => prepareMessage(line, left))
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  for (const url of ['/a.png', '/b.png'])
    await left.say(newShownMessage({ type: 'img', content: { url, w: 1, h: 1 } }, { type: 'chat', to_id: 7 }))
  const room = await reopen()
  await room.older()
  expect(room.lines.map(({ text, state }) => text + (state ?? ''))).toEqual(['好', '吗', 'img', 'imgfailed'])
})

it('does not send a picture in the name of a user who has signed in during its upload', async () => {
  const { room, prepare, send } = chatOf('好吗')
  await room.older()
  prepare.mockImplementationOnce(async () => startSession({ id: 6 }, 'theirs'))
  for (const text of ['img', 'img']) await room.say(write(text))
  expect(prepare).toHaveBeenCalledOnce()
  expect(send).not.toHaveBeenCalled()
})

it('sends messages in the order in which the user wrote them, even if the chat is reopened', async () => {
  const { room: left, kept, keep, send, reopen } = chatOf('好吗')
  await left.older()
  let answer = () => {}
  send.mockImplementationOnce(line => new Promise(resolve => (answer = () => resolve(keep(line)))))
  const said = ['慢', '快'].map(text => left.say(write(text)))
  await new Promise(setImmediate)
  const room = await reopen()
  expect(room.lines.slice(-2).map(({ state }) => state)).toEqual(['sending', 'sending'])
  answer()
  await Promise.all(said)
  expect([texts(kept), texts(room.lines)]).toEqual(['好吗慢快', '好吗慢快'])
})

it('resends both of two unsent messages with the same text', async () => {
  const { room, kept, keep, send } = chatOf('好吗')
  await room.older()
  send.mockRejectedValueOnce(new HttpFailure('request:fail')).mockRejectedValueOnce(new HttpFailure('request:fail'))
  for (const text of '嗯嗯') await room.say(write(text))
  send.mockImplementation(async line => void keep(line))
  await Promise.all(room.lines.slice(-2).map(room.again))
  expect(texts(kept)).toBe('好吗嗯嗯')
})

it('does not resend a message while the servers refuse to list the messages', async () => {
  const { room, kept, keep, load, send } = chatOf('好吗')
  await room.older()
  send.mockImplementationOnce(async line => {
    keep(line)
    throw new HttpFailure('request:fail')
  })
  await room.say(write('来'))
  load.mockRejectedValueOnce(new Refusal('系统错误'))
  await expect(room.again(room.lines[2])).rejects.toThrow('系统错误')
  expect([texts(kept), room.lines[2].state]).toEqual(['好吗来', 'failed'])
})

it.each([
  ['the first message', '', '来1234567'],
  ['a message', '好吗', '吗来1234567'],
])('does not resend %s that the servers already have, even if many followed', async (_, before, shown) => {
  const { room: left, kept, keep, send, reopen } = chatOf(before)
  await left.older()
  send.mockImplementationOnce(async line => {
    keep(line)
    throw new HttpFailure('request:fail')
  })
  await left.say(write('来'))
  for (const text of '1234567') keep({ ...write(text), isOwn: false })
  const room = await reopen()
  await room.older()
  await room.again(room.lines.at(-1)!)
  expect([texts(kept), texts(room.lines)]).toEqual([`${before}来1234567`, shown])
})

it('also shows messages that the user has sent from another phone', async () => {
  const { room, keep, open } = chatOf('好吗')
  await room.older()
  keep(write('甲'))
  await room.say(write('乙'))
  await room.catchUp()
  expect(texts(room.lines)).toBe('好吗甲乙')

  await open().say(write('丙'))
  expect(texts(room.lines)).toBe('好吗甲乙丙')
})

it('shows an unsent message beside an older one with the same text until the user deletes it', async () => {
  const { room, send, reopen } = chatOf('嗯吗呢好啊')
  await room.older()
  send.mockRejectedValueOnce(new HttpFailure('request:fail'))
  await room.say(write('嗯'))
  await room.older()
  expect(texts(room.lines)).toBe('嗯吗呢好啊嗯')
  room.drop(room.lines.at(-1)!)
  const later = await reopen()
  await later.older()
  expect(texts(later.lines)).toBe('呢好啊')
})

it('loads the chat before it sends the first message', async () => {
  const { room, send } = chatOf('好吗')
  const seen: string[] = []
  send.mockImplementationOnce(async () => void seen.push(texts(room.lines)))
  await room.say(write('在'))
  expect(seen).toEqual(['好吗在'])
})
