import { reactive } from 'vue'
import type { ChatMessage } from '@/core/chat-history'
import { inBackground, isExpected, Refusal, SignInNeeded } from '@/core/failures'
import { session } from '@/core/session'
import { readStorage, writeStorage } from '@/platform/storage'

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
  /** Key of the line before it when it was written; empty for the first of a talk. */
  after?: string
  /** How many lines of the same words had gone out since then, where the server names no keys. */
  twins?: number
}

interface ChatSource {
  /** Names the talk: what has not gone out waits under it on this phone. */
  talk: string
  /** A page of what was said, the latest on page 1, each in the order of its writing. */
  load(page: number): Promise<{ lines: Said[]; isFirst: boolean }>
  /** Answers the line's key, where the server tells it. */
  send(line: Said): Promise<string | undefined>
}

export type ChatRoom = ReturnType<typeof openRoom>

/** Talks with lines on their way: whoever leaves one and comes back finds it as it is. */
const rooms = new Map<string, ChatRoom>()

/** A talk over whatever brings it; `<ChatLog>` shows it. */
export function useChatRoom(source: ChatSource) {
  const store = `unsent:${session.vuex_user.id}-${source.talk}`
  const left = rooms.get(store)
  if (left) void inBackground(left.catchUp)
  return left ?? openRoom(store, source)
}

function openRoom(store: string, { load, send }: ChatSource) {
  let page = 1
  /** Lines go out one after the other, in the order of their writing. */
  let queue = Promise.resolve()
  /** Also once the page has been left. */
  function keepUnsent() {
    const unsent = room.lines.filter(({ state }) => state)
    writeStorage(store, unsent.length ? unsent : undefined)
  }
  const isKnown = ({ key }: Said) => room.lines.some(line => line.key === key)

  function deliver(line: Said, isSecondTry = false) {
    line.state = 'sending'
    keepUnsent()
    rooms.set(store, room)
    const turn = queue.then(() => transmit(line, isSecondTry))
    queue = turn.catch(() => {})
    return turn
  }

  async function transmit(line: Said, isSecondTry: boolean) {
    try {
      line.twins = Math.max(line.twins ?? 0, sentSince(line))
      const copy = isSecondTry && copyOf(line, (await load(1)).lines)
      line.key = copy ? copy.key : await send(line)
      line.state = undefined
    } catch (error) {
      line.state = 'failed'
      // A lost network shows at the line itself; the rest is said at the top.
      if (error instanceof Refusal || error instanceof SignInNeeded || !isExpected(error)) throw error
    } finally {
      keepUnsent()
      if (!room.lines.some(({ state }) => state === 'sending')) rooms.delete(store)
    }
  }

  /** Lines of the same words that have gone out behind the one before it, without a key to know them by. */
  const sentSince = ({ after, text }: Said) =>
    room.lines
      .slice(room.lines.findIndex(({ key }) => key === after) + 1)
      .filter(line => line.isOwn && !line.key && !line.state && line.text === text).length

  /** A reply may be lost after the server has taken the line: its copy then stands behind the line before it. */
  function copyOf({ after, text, twins = 0 }: Said, lines: Said[]) {
    // Written before the talk was there, it might be taken for the same words of another day.
    if (after === undefined) return undefined
    const since = lines.slice(lines.findIndex(({ key }) => key === after) + 1)
    return since.filter(line => line.isOwn && line.text === text && !isKnown(line))[twins]
  }

  async function takeNew(isLate = () => false) {
    const { lines, isFirst } = await load(1)
    if (lines.some(isKnown)) return lines.filter(({ isOwn }) => !isOwn).forEach(room.hear)
    if (isLate()) return
    // So much that it doesn't reach back to what is here.
    page = 2
    room.lines = [...lines, ...room.lines.filter(({ state }) => state)]
    Object.assign(room, { complete: isFirst, failed: false })
  }

  const room = reactive({
    /** The oldest first. */
    lines: (readStorage<Said[]>(store) ?? []).map((line): Said => ({ ...line, state: 'failed' })),
    busy: false,
    failed: false,
    /** Nothing was said before. */
    complete: false,

    async older() {
      if (room.busy || room.complete) return
      Object.assign(room, { busy: true, failed: false })
      try {
        // New lines would stand amid the old ones, were there more of them than a page holds.
        if (page > 1) await takeNew()
        // What was said meanwhile has pushed known lines onto the next page: from the first of them on, all is here.
        for (let found = 0, tries = 0; !found && !room.complete && tries < 5; tries++) {
          const { lines, isFirst } = await load(page)
          page++
          const known = lines.findIndex(isKnown)
          const fresh = known < 0 ? lines : lines.slice(0, known)
          found = fresh.length
          const isOpen = (line: Said) => line.state !== 'failed' || !copyOf(line, fresh)
          room.lines = [...fresh, ...room.lines.filter(isOpen)]
          keepUnsent()
          room.complete = isFirst
        }
      } catch (error) {
        room.failed = true
        if (!isExpected(error)) throw error
      } finally {
        room.busy = false
      }
    },

    async say(line: Said) {
      const after = room.lines.findLast(({ key }) => key)?.key ?? (room.complete ? '' : undefined)
      room.lines.push({ ...line, after })
      await deliver(room.lines.at(-1)!)
    },

    /** Sends what did not go out, unless the server has it. */
    async again(line: Said) {
      if (line.state === 'failed') await deliver(line, true)
    },

    /** Takes in what comes by itself. */
    hear(line: Said) {
      if (!isKnown(line)) room.lines.push(line)
    },

    /** Takes in what the others have said while nobody listened. */
    async catchUp() {
      if (!room.busy) await takeNew(() => room.busy)
    },
  })
  return room
}
