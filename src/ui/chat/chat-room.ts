import { onScopeDispose, reactive } from 'vue'
import { unsentKey, type ChatMessage } from '@/core/chat/chat-history'
import { inBackground, isExpected, isReplyLost, Refusal, SignInNeeded } from '@/core/api/failures'
import { isSameText } from '@/core/api/look-up'
import { readStorageAs } from '@/core/api/records'
import { session } from '@/core/session/session'
import { HttpFailure } from '@/platform/http'
import { writeStorage } from '@/platform/storage'

/** A message of a chat, as the page shows it. */
export interface ShownMessage {
  /**
   * Id of the message at the server. If both sides number their own messages, it also contains the writer's id. New
   * messages have none yet.
   */
  key?: string
  isOwn: boolean
  /** Id of the user who wrote the message. */
  user: number
  avatar: string
  text: string
  /** The message as the servers store it, in chats that also take pictures, recordings and the like. */
  message?: ChatMessage
  state?: 'sending' | 'failed'
  /** Id given by this phone, to tell messages apart that have no `key` yet. */
  written?: string
  /** Key of the message that was the latest when this one was sent. Empty if the chat had no messages yet. */
  after?: string
}

interface ChatSource {
  /** Name of the chat. Unsent messages are stored on the phone under this name. */
  name: string
  /** Loads a page of messages, oldest first; page 1 has the latest messages. */
  load(page: number): Promise<{ lines: ShownMessage[]; isFirst: boolean }>
  /** Sends a message, and returns its key if the server tells it. */
  send(line: ShownMessage): Promise<string | undefined>
  /** Tells the servers that the user has read all messages. */
  markRead?(): Promise<unknown>
}

export type ChatRoom = ReturnType<typeof openRoom>

/** How many pages are loaded at most to close the gap between new messages and the known ones. */
const MAX_GAP_PAGES = 6

/** Chats that are open or still sending messages. If the user opens one of them again, the same room is used. */
const rooms = new Map<string, { room: ChatRoom; readers: number }>()

/** Opens a chat. `source` loads and sends its messages, and `<ChatLog>` shows them. */
export function useChatRoom(source: ChatSource): ChatRoom {
  const store = unsentKey(session.vuex_user.id, source.name)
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
  /**
   * Whether the writer is still signed in: another user must neither send these messages nor find them on the phone.
   */
  const isTheirs = () => session.vuex_user.id === writer
  /** The next page of older messages to load. */
  let page = 1
  /** The queue of messages to send: one after the other, in the order in which they were written. */
  let sending = Promise.resolve()
  /** The queue of pages to load: one after the other, as each reply decides where the next messages belong. */
  let asking: Promise<unknown> = Promise.resolve()
  function inTurn(ask: () => Promise<void>) {
    const turn = asking.then(ask)
    asking = turn.catch(() => {})
    return turn
  }

  const readUnsent = () => readStorageAs<ShownMessage[]>(store, [{}])
  /**
   * `written` ids of the messages that this room has stored. What another tab has stored for the same chat must stay.
   */
  const kept = new Set(readUnsent().map(({ written }) => written))
  /**
   * Stores unsent messages on the phone, so that they outlive the page. Messages that were sent but got no key are
   * stored with them, to tell messages with the same text apart.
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
  const isKnown = ({ key }: ShownMessage) => placeOf(key) >= 0

  /** Inserts consecutive messages from the servers where they belong. Returns how many of them are new. */
  function insertLines(lines: ShownMessage[], start = 0) {
    const fresh: ShownMessage[] = []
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
   * Looks whether a message from the servers is a copy of one that this phone has sent, and merges the two. The sent
   * one has no key yet, as its reply is missing or contained none. Both have the same text, and the copy comes after
   * the message that `after` names.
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
      // If there are no messages, many servers refuse the request.
      if (error instanceof Refusal) return { lines: [], isFirst: true }
      throw error
    }
  }

  /**
   * Keys of the messages that were loaded in pages. Between these, no message is missing. Between others, some may be.
   */
  let listed = new Set<string>()
  const isListed = ({ key }: ShownMessage) => key !== undefined && listed.has(key)
  function insertPage(lines: ShownMessage[]) {
    for (const { key } of lines) if (key !== undefined) listed.add(key)
    return insertLines(lines)
  }

  async function loadNew() {
    let { lines, isFirst } = await ask(1)
    if (!lines.length) return
    const reachesBack = () => isFirst || lines.some(isListed)
    for (let next = 2; lines.some(isKnown) && !reachesBack() && next <= MAX_GAP_PAGES; next++) {
      const earlier = await ask(next)
      lines = [...earlier.lines, ...lines]
      isFirst = earlier.isFirst
    }
    if (!lines.some(isKnown) || !reachesBack()) {
      // There are too many new messages to connect them with the known ones. So drop the known ones: they can be loaded
      // again.
      page = 2
      listed = new Set()
      room.lines = room.lines.filter(({ key }) => !key)
      Object.assign(room, { complete: isFirst, failed: false })
    }
    insertPage(lines)
  }

  async function goBack() {
    // Load new messages first: a whole page of them would otherwise be taken for older messages.
    if (page > 1) await loadNew()
    // New messages may have pushed known ones onto this page. If it contains only known ones, load the next page, too.
    for (let fresh = 0, tries = 0; !fresh && !room.complete && tries < 5; tries++) {
      const { lines, isFirst } = await ask(page)
      page++
      fresh = insertPage(lines)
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
      // A retry doesn't help a user who has to sign in first.
      if (error instanceof SignInNeeded || !isExpected(error)) throw error
    } finally {
      room.busy = false
    }
  }

  /**
   * Looks whether a message has arrived although the reply got lost. For this, all messages since it was sent must be
   * loaded.
   */
  async function lookFor(line: ShownMessage) {
    await room.catchUp()
    if (page === 1) throw new HttpFailure('request:fail')
    while (!line.key && line.after && !room.complete && placeOf(line.after) < 0) await inTurn(goBack)
  }

  async function transmit(line: ShownMessage) {
    try {
      if (line.after !== undefined) await lookFor(line)
      // In some chats, this phone gives each new message its number. For this, the earlier messages must be loaded.
      else if (page === 1) await room.older()
      if (!isTheirs()) throw new HttpFailure('request:fail')
      if (!line.key) {
        line.after = room.lines.findLast(({ key }) => key)?.key ?? ''
        keepUnsent()
        line.key = (await send(line)) ?? line.key
      }
      line.state = undefined
    } catch (error) {
      // Another reply may have shown meanwhile that the message has arrived.
      line.state = line.key ? undefined : 'failed'
      // A lost network is shown at the message itself. Other failures are thrown, so that the user is told.
      if (!isReplyLost(error)) throw error
    } finally {
      keepUnsent()
    }
  }

  function deliver(line: ShownMessage) {
    line.state = 'sending'
    keepUnsent()
    const turn = sending.then(() => transmit(line))
    sending = turn.catch(() => {})
    return turn
  }

  const room = reactive({
    /** The messages of the chat, the oldest first. */
    lines: readUnsent().map((line): ShownMessage => ({ ...line, state: line.state && 'failed' })),
    busy: false,
    failed: false,
    /** Whether all older messages are loaded. */
    complete: false,

    older: () => (older ??= askOlder().finally(() => (older = undefined))),

    async say(line: ShownMessage) {
      room.lines.push({ ...line, written: `${Date.now()}-${Math.random()}` })
      await deliver(room.lines.at(-1)!)
    },

    /** Sends a failed message again, unless the server has it. The message moves to the end of the chat. */
    async again(line: ShownMessage) {
      if (line.state !== 'failed') return
      room.lines.push(...room.lines.splice(room.lines.indexOf(line), 1))
      await deliver(line)
    },

    /** Deletes a failed message. */
    drop(line: ShownMessage) {
      if (line.state !== 'failed') return
      room.lines.splice(room.lines.indexOf(line), 1)
      keepUnsent()
    },

    /** Adds a message that the server has sent by itself. */
    hear(line: ShownMessage) {
      insertLines([line], room.lines.length)
    },

    /** Loads messages that have arrived while the chat was closed or offline, also the user's own from other phones. */
    catchUp: () => (page > 1 ? inTurn(loadNew) : room.older()),
    markRead: () => inBackground(async () => markRead?.()),
    /** Resolves once no message is being sent any more. */
    settled: () => sending,
  })
  return room
}
