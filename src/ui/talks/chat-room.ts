import { onScopeDispose, reactive } from 'vue'
import { unsentKey, type ChatMessage } from '@/core/chat-history'
import { inBackground, isExpected, isLost, Refusal, SignInNeeded } from '@/core/failures'
import { isSameText } from '@/core/look-up'
import { readKept } from '@/core/records'
import { session } from '@/core/session'
import { HttpFailure } from '@/platform/http'
import { writeStorage } from '@/platform/storage'

/** A line of a talk. */
export interface Said {
  /** The server's name for it, and its writer's where both ends count for themselves. None yet for what was just written. */
  key?: string
  isOwn: boolean
  /** Who wrote it. */
  user: number
  avatar: string
  text: string
  /** All of it, where more than words can be said. */
  message?: ChatMessage
  state?: 'sending' | 'failed'
  /** Tells what was written on this phone apart, while it has no key. */
  written?: string
  /** Key of the line before it when it was sent; empty for the first of a talk. */
  after?: string
}

interface ChatSource {
  /** Names the talk: what has not gone out waits under it on this phone. */
  talk: string
  /** A page of what was said, the latest on page 1, each in the order of its writing. */
  load(page: number): Promise<{ lines: Said[]; isFirst: boolean }>
  /** Answers the line's key, where the server tells it. */
  send(line: Said): Promise<string | undefined>
  /** Tells the servers that the user has seen what is there. */
  markRead?(): Promise<unknown>
}

export type ChatRoom = ReturnType<typeof openRoom>

/** So many pages are read to find what was said between lines from here. */
const BRIDGE = 6

/** Talks that are open, or have lines on their way: whoever opens one again finds it as it is. */
const rooms = new Map<string, { room: ChatRoom; readers: number }>()

/** A talk over whatever brings it; `<ChatLog>` shows it. */
export function useChatRoom(source: ChatSource): ChatRoom {
  const store = unsentKey(session.vuex_user.id, source.talk)
  const open = rooms.get(store) ?? { room: openRoom(store, source), readers: 0 }
  rooms.set(store, open)
  open.readers++
  const close = () => open.readers || rooms.delete(store)
  onScopeDispose(() => {
    open.readers--
    void open.room.settled().then(close)
  }, true)
  return open.room
}

function openRoom(store: string, { load, send, markRead }: ChatSource) {
  const { id: writer } = session.vuex_user
  /** Whether the writer is still signed in. Somebody else neither says these words nor finds them on the phone. */
  const isTheirs = () => session.vuex_user.id === writer
  /** The next page to ask for of what was said before. */
  let page = 1
  /** Lines go out one after the other, in the order of their writing. */
  let sending = Promise.resolve()
  /** So do questions: each answer is taken in before the next is asked for. */
  let asking: Promise<unknown> = Promise.resolve()
  function inTurn(ask: () => Promise<void>) {
    const turn = asking.then(ask)
    asking = turn.catch(() => {})
    return turn
  }

  const readUnsent = () => readKept<Said[]>(store, [{}])
  /** What this room has kept on the phone: another tab may keep lines of the same talk there. */
  const kept = new Set(readUnsent().map(({ written }) => written))
  /**
   * Keeps on the phone what has not gone out, also once the page has been left. Lines that went out but got no key stay
   * beside it: by them, lines of the same words are told apart.
   */
  function keepUnsent() {
    if (!isTheirs()) return
    const open = room.lines.filter(({ isOwn, key }) => isOwn && !key)
    const others = readUnsent().filter(({ written }) => !kept.has(written))
    for (const { written } of open) kept.add(written)
    const unsent = [...others, ...(open.some(({ state }) => state) ? open : [])]
    writeStorage(store, unsent.length ? unsent : undefined)
  }

  const placeOf = (key?: string) => (key === undefined ? -1 : room.lines.findIndex(line => line.key === key))
  const isKnown = ({ key }: Said) => placeOf(key) >= 0

  /** Puts lines that follow each other at the servers where they belong, and answers how many are new. */
  function takeIn(lines: Said[], start = 0) {
    const fresh: Said[] = []
    const known = lines.find(isKnown)
    let place = known ? placeOf(known.key) : start
    for (const line of lines) {
      if (isKnown(line)) place = placeOf(line.key)
      else {
        fresh.push(line)
        room.lines.splice(place, 0, line)
      }
      place++
    }
    for (const { isOwn, key } of fresh) if (isOwn) recognise(placeOf(key))
    return fresh.length
  }

  /**
   * What the servers have may be a line from here, whose answer is on its way, was lost, or named no key. It then stands
   * behind the line that was the last when it was sent.
   */
  function recognise(place: number) {
    const copy = room.lines[place]
    const open = room.lines.filter(
      ({ isOwn, key, text, after }) =>
        isOwn && !key && isSameText(text, copy.text) && after !== undefined && placeOf(after) < place,
    )
    const line = open.find(({ state }) => !state) ?? open.find(({ state }) => state === 'sending') ?? open[0]
    if (!line) return
    room.lines = room.lines.filter(other => other !== line).map(other => (other === copy ? line : other))
    Object.assign(line, copy, { state: undefined })
    keepUnsent()
  }

  async function ask(page: number) {
    try {
      return await load(page)
    } catch (error) {
      // Many servers refuse an empty list.
      if (error instanceof Refusal) return { lines: [], isFirst: true }
      throw error
    }
  }

  /** Lines that came with a page. Between them nothing is missing; between what was sent from here, others may have spoken. */
  let listed = new Set<string>()
  const isListed = ({ key }: Said) => key !== undefined && listed.has(key)
  function takePage(lines: Said[]) {
    for (const { key } of lines) if (key !== undefined) listed.add(key)
    return takeIn(lines)
  }

  async function takeNew() {
    let { lines, isFirst } = await ask(1)
    if (!lines.length) return
    const reachesBack = () => isFirst || lines.some(isListed)
    for (let next = 2; lines.some(isKnown) && !reachesBack() && next <= BRIDGE; next++) {
      const earlier = await ask(next)
      lines = [...earlier.lines, ...lines]
      isFirst = earlier.isFirst
    }
    if (!lines.some(isKnown) || !reachesBack()) {
      // So much was said that it doesn't reach back to the lines that are here: these go, and can be asked for again.
      page = 2
      listed = new Set()
      room.lines = room.lines.filter(({ key }) => !key)
      Object.assign(room, { complete: isFirst, failed: false })
    }
    takePage(lines)
  }

  async function goBack() {
    // New lines would stand amid the old ones, were there more of them than a page holds.
    if (page > 1) await takeNew()
    // What was said meanwhile has pushed known lines onto the next page.
    for (let fresh = 0, tries = 0; !fresh && !room.complete && tries < 5; tries++) {
      const { lines, isFirst } = await ask(page)
      page++
      fresh = takePage(lines)
      room.complete = isFirst
    }
  }

  let older: Promise<void> | undefined
  async function askOlder() {
    if (room.complete) return
    Object.assign(room, { busy: true, failed: false })
    try {
      await inTurn(goBack)
    } catch (error) {
      room.failed = true
      // Trying again helps nobody who has to sign in first.
      if (error instanceof SignInNeeded || !isExpected(error)) throw error
    } finally {
      room.busy = false
    }
  }

  /** A reply may be lost after the servers have taken the line: all that was said since has to be here to tell. */
  async function lookFor(line: Said) {
    await room.catchUp()
    if (page === 1) throw new HttpFailure('request:fail')
    while (!line.key && line.after && !room.complete && placeOf(line.after) < 0) await inTurn(goBack)
  }

  async function transmit(line: Said) {
    try {
      if (line.after !== undefined) await lookFor(line)
      // In some talks the phone numbers its own lines. It goes on from the lines before, so these must be here.
      else if (page === 1) await room.older()
      if (!isTheirs()) throw new HttpFailure('request:fail')
      if (!line.key) {
        line.after = room.lines.findLast(({ key }) => key)?.key ?? ''
        keepUnsent()
        line.key = (await send(line)) ?? line.key
      }
      line.state = undefined
    } catch (error) {
      // Another answer may have brought it meanwhile.
      line.state = line.key ? undefined : 'failed'
      // A lost network shows at the line itself; the rest is said at the top.
      if (!isLost(error)) throw error
    } finally {
      keepUnsent()
    }
  }

  function deliver(line: Said) {
    line.state = 'sending'
    keepUnsent()
    const turn = sending.then(() => transmit(line))
    sending = turn.catch(() => {})
    return turn
  }

  const room = reactive({
    /** The oldest first. */
    lines: readUnsent().map((line): Said => ({ ...line, state: line.state && 'failed' })),
    busy: false,
    failed: false,
    /** Nothing was said before. */
    complete: false,

    older: () => (older ??= askOlder().finally(() => (older = undefined))),

    async say(line: Said) {
      room.lines.push({ ...line, written: `${Date.now()}-${Math.random()}` })
      await deliver(room.lines.at(-1)!)
    },

    /** Sends what did not go out, unless the server has it. It is said now, below all that was said since. */
    async again(line: Said) {
      if (line.state !== 'failed') return
      room.lines.push(...room.lines.splice(room.lines.indexOf(line), 1))
      await deliver(line)
    },

    /** Takes back what did not go out. */
    drop(line: Said) {
      if (line.state !== 'failed') return
      room.lines.splice(room.lines.indexOf(line), 1)
      keepUnsent()
    },

    /** Takes in what comes by itself. */
    hear(line: Said) {
      takeIn([line], room.lines.length)
    },

    /** Takes in what was said while nobody listened, also on other phones of the user's. */
    catchUp: () => (page > 1 ? inTurn(takeNew) : room.older()),
    markRead: () => inBackground(async () => markRead?.()),
    /** Nothing is on its way any more. */
    settled: () => sending,
  })
  return room
}
