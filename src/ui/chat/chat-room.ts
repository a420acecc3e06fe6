import { onScopeDispose, reactive } from 'vue'
import { unsentKey, type ChatMessage } from '@/core/chat/chat-history'
import { inBackground, isExpected, isReplyLost, meansEmpty, SignInNeeded } from '@/core/api/failures'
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
  /**
   * Key of the message that was the latest when this one was sent. Empty if the chat had no messages yet, and undefined
   * if this one has never been sent.
   */
  after?: string
}

interface ChatSource {
  /** Name of the chat. Unsent messages are stored on the phone under this name. */
  name: string
  /** Loads a page of messages, oldest first; page 1 has the latest messages. */
  load(page: number): Promise<{ lines: ShownMessage[]; isFirst: boolean }>
  /** Does what has to come first, such as the upload of a picture. If it fails, the message counts as never sent. */
  prepare?(line: ShownMessage): Promise<void>
  /** Sends a message, and returns its key if the server tells it. */
  send(line: ShownMessage): Promise<string | undefined>
  /** Tells the servers that the user has read all messages. */
  markRead?(): Promise<unknown>
}

/** The messages of a chat, as far as they are loaded. */
interface LoadedChat {
  /** The oldest first. Those that the user has just written are at the end. */
  lines: ShownMessage[]
  /** Whether older messages are being loaded. */
  busy: boolean
  /** The error, if that has failed. */
  failure?: unknown
  /** Whether all older messages are loaded. */
  complete: boolean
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

function openRoom(store: string, { load, prepare, send, markRead }: ChatSource) {
  const { id: writer } = session.vuex_user
  /**
   * Whether the writer is still signed in: another user must neither send these messages nor find them on the phone.
   */
  const isTheirs = () => session.vuex_user.id === writer
  const unsent = openUnsent(store)
  function keepUnsent() {
    if (isTheirs()) unsent.write(chat.lines.filter(({ isOwn, key }) => isOwn && !key))
  }
  const chat = reactive<LoadedChat>({
    lines: unsent.read().map((line): ShownMessage => ({ ...line, state: line.state && 'failed' })),
    busy: false,
    failure: undefined,
    complete: false,
  })
  const loader = createLoader(chat, load, keepUnsent)
  /** Messages are sent one after the other, in the order in which they were written. */
  const sendInTurn = createQueue()

  function deliver(line: ShownMessage) {
    line.state = 'sending'
    keepUnsent()
    return sendInTurn(() => transmit(line))
  }

  async function transmit(line: ShownMessage) {
    try {
      if (line.after !== undefined) await lookFor(line)
      else if (!loader.hasLoaded()) await loadEarlier()
      if (!line.key) {
        // The writer may have signed out during this upload or an earlier one.
        if (isTheirs()) await prepare?.(line)
        if (!isTheirs()) throw new HttpFailure('request:fail')
        line.after = chat.lines.findLast(({ key }) => key)?.key ?? ''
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

  /**
   * Loads the earlier messages before a new one is sent. In some chats, they decide its number. Without them, an older
   * message with the same text would later be taken for the new one. So offline or if the servers are busy, nothing is
   * sent.
   */
  async function loadEarlier() {
    await loader.older()
    if (chat.failure instanceof HttpFailure) throw chat.failure
  }

  /**
   * Looks whether a message has arrived although the reply got lost. For this, all messages since it was sent must be
   * loaded.
   */
  async function lookFor(line: ShownMessage) {
    await loader.catchUp()
    if (!loader.hasLoaded()) throw chat.failure
    while (!line.key && !chat.complete && !loader.has(line.after)) await loader.goBack()
  }

  return Object.assign(chat, {
    older: loader.older,
    /** Loads messages that have arrived while the chat was closed or offline, also the user's own from other phones. */
    catchUp: loader.catchUp,
    /** Adds a message that the server has sent by itself. */
    hear: loader.hear,

    async say(line: ShownMessage) {
      chat.lines.push({ ...line, written: `${Date.now()}-${Math.random()}` })
      await deliver(chat.lines.at(-1)!)
    },

    /** Sends a failed message again, unless the server has it. The message moves to the end of the chat. */
    async again(line: ShownMessage) {
      if (line.state !== 'failed') return
      chat.lines.push(...chat.lines.splice(chat.lines.indexOf(line), 1))
      await deliver(line)
    },

    /** Deletes a failed message. */
    drop(line: ShownMessage) {
      if (line.state !== 'failed') return
      chat.lines.splice(chat.lines.indexOf(line), 1)
      keepUnsent()
    },

    markRead: () => inBackground(async () => markRead?.()),
    /** Resolves once all messages that the user has written so far are sent or have failed. */
    settled: () => sendInTurn(async () => {}),
  })
}

/** Stores a chat's unsent messages on the phone, so that they outlive the page. */
function openUnsent(store: string) {
  const read = () => readStorageAs<ShownMessage[]>(store, [{}])
  /**
   * `written` ids of the messages that this room has stored. What another tab has stored for the same chat must stay.
   */
  const kept = new Set(read().map(({ written }) => written))
  return {
    read,
    /**
     * `open` are the user's messages without a key. Those of them that were sent are stored with the unsent ones, to
     * tell messages with the same text apart.
     */
    write(open: ShownMessage[]) {
      const others = read().filter(({ written }) => !kept.has(written))
      for (const { written } of open) kept.add(written)
      const unsent = [...others, ...(open.some(({ state }) => state) ? open : [])]
      writeStorage(store, unsent.length ? unsent : undefined)
    },
  }
}

/** Loads a chat's messages, and inserts each of them once and where it belongs. */
function createLoader(chat: LoadedChat, load: ChatSource['load'], keepUnsent: () => void) {
  /** The next page of older messages to load. */
  let page = 1
  /**
   * Keys of the messages that were loaded in pages. Between these, no message is missing. Between others, some may be.
   */
  let listed = new Set<string>()
  /** Pages are loaded one after the other, as each reply decides where the next messages belong. */
  const loadInTurn = createQueue()

  const placeOf = (key?: string) => (key === undefined ? -1 : chat.lines.findIndex(line => line.key === key))
  const isKnown = ({ key }: ShownMessage) => placeOf(key) >= 0
  const isListed = ({ key }: ShownMessage) => key !== undefined && listed.has(key)

  async function loadPage(number: number) {
    try {
      return await load(number)
    } catch (error) {
      // After any other refusal, a message whose reply was lost may still be there: resending it would double it.
      if (meansEmpty(error)) return { lines: [], isFirst: true }
      throw error
    }
  }

  async function loadNew() {
    let { lines, isFirst } = await loadPage(1)
    if (!lines.length) return
    /** Whether no message is missing between these and the known ones. */
    const isConnected = () => lines.some(isKnown) && (isFirst || lines.some(isListed))
    for (let next = 2; lines.some(isKnown) && !isConnected() && next <= MAX_GAP_PAGES; next++) {
      const earlier = await loadPage(next)
      lines = [...earlier.lines, ...lines]
      isFirst = earlier.isFirst
    }
    if (!isConnected()) {
      // There are too many new messages to connect them with the known ones. So drop the known ones: they can be loaded
      // again.
      page = 2
      listed = new Set()
      Object.assign(chat, { lines: chat.lines.filter(({ key }) => !key), complete: isFirst, failure: undefined })
    }
    insertPage(lines)
  }

  async function goBack() {
    // Load new messages first: a whole page of them would otherwise be taken for older messages.
    if (page > 1) await loadNew()
    // New messages may have pushed known ones onto this page. If it contains only known ones, load the next page, too.
    for (let fresh = 0, tries = 0; !fresh && !chat.complete && tries < 5; tries++) {
      const { lines, isFirst } = await loadPage(page)
      page++
      fresh = insertPage(lines)
      chat.complete = isFirst
    }
  }

  let loadingOlder: Promise<void> | undefined
  async function loadOlder() {
    if (chat.complete) return
    Object.assign(chat, { busy: true, failure: undefined })
    try {
      await loadInTurn(goBack)
    } catch (error) {
      chat.failure = error
      // A retry doesn't help a user who has to sign in first.
      if (error instanceof SignInNeeded || !isExpected(error)) throw error
    } finally {
      chat.busy = false
    }
  }
  const older = () => (loadingOlder ??= loadOlder().finally(() => (loadingOlder = undefined)))

  function insertPage(lines: ShownMessage[]) {
    for (const { key } of lines) if (key !== undefined) listed.add(key)
    return insert(lines)
  }

  /** Inserts consecutive messages from the servers where they belong. Returns how many of them are new. */
  function insert(lines: ShownMessage[], start = 0) {
    const fresh: ShownMessage[] = []
    const known = lines.find(isKnown)
    let place = known ? placeOf(known.key) : start
    for (const line of lines) {
      if (isKnown(line)) place = Math.max(place, placeOf(line.key) + 1)
      else {
        fresh.push(line)
        chat.lines.splice(place++, 0, line)
      }
    }
    for (const { isOwn, key } of fresh) if (isOwn) recognise(placeOf(key))
    return fresh.length
  }

  /**
   * Looks whether a message from the servers is a copy of one that this phone has sent, and merges the two. The sent
   * one has no key yet, as its reply is missing or contained none. Both have the same text and, in chats that number
   * their messages, the same number. The copy comes after the message that `after` names.
   */
  function recognise(place: number) {
    const copy = chat.lines[place]
    const open = chat.lines.filter(
      ({ isOwn, key, text, message, after }) =>
        isOwn &&
        !key &&
        isSameText(text, copy.text) &&
        message?.id === copy.message?.id &&
        after !== undefined &&
        placeOf(after) < place,
    )
    const line = open.find(({ state }) => !state) ?? open.find(({ state }) => state === 'sending') ?? open[0]
    if (!line) return
    chat.lines = chat.lines.filter(other => other !== line).map(other => (other === copy ? line : other))
    Object.assign(line, copy, { state: undefined })
    keepUnsent()
  }

  return {
    hasLoaded: () => page > 1,
    has: (key?: string) => placeOf(key) >= 0,
    older,
    goBack: () => loadInTurn(goBack),
    catchUp: () => (page > 1 ? loadInTurn(loadNew) : older()),
    hear: (line: ShownMessage) => void insert([line], chat.lines.length),
  }
}

/** Returns a function that runs others one after the other. If one fails, the next still runs. */
function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return function inTurn(run: () => Promise<void>) {
    const turn = last.then(run)
    last = turn.catch(() => {})
    return turn
  }
}
