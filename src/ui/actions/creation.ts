import md5 from 'spark-md5'
import { holdBack } from '@/core/api/held'
import { isLost } from '@/core/failures'
import { lookUp, type LookUp } from '@/core/look-up'
import { isRecord } from '@/core/records'
import { session } from '@/core/session'
import { ask, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { isLeft, usePage } from '@/platform/pages'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { oneAtATime } from './guards'

/** What is created with one tap, as it is at that moment. */
export interface Creation<By extends unknown[], Made, Found = never> {
  /** Where the user finds what was created. */
  where: string
  /**
   * Sends it, and at once: a post's pictures, for example, are uploaded before. So what goes out can be compared with an
   * earlier try whose reply got lost. Once the servers have said yes, this must not fail any more: where their reply
   * doesn't say what was made, it answers nothing, and `find` looks for it.
   */
  create(): Promise<Made>
  /** What `find` knows it by, which is kept on the phone until the reply: nothing private. */
  by?: [...By]
  /**
   * Looks whether it is there already, by the values that were sent: the form may say something else by now. An older one
   * may look the same: this answers the `newest`, with its `id`, and one that was there before is not it. Without this
   * nobody can tell, and the user decides.
   */
  find?(...by: By): Promise<Found | undefined>
  /** Answers what was made before from the very same, where it still counts. */
  reuse?(digest: string): Promise<Found | undefined>
  /** People make one after another, as with comments: a different one is nothing to ask about. */
  many?: boolean
  /** Nobody can want the same twice, such as a fitness test or a place in a race: it is found however late. */
  unique?: boolean
  /** Others make the same, and `find` can't tell whose it is: the user decides about what it finds. */
  shared?: boolean
  /** A page that creates several kinds of things gives each a name. */
  name?: string
}

/** What `find` answers may lack what the servers said: their words, for one. */
type Outcome<Made, Found> = Made | (Found & { [Name in Exclude<keyof Made, keyof Found>]?: undefined })

/** Something was sent, and no reply has come. */
interface Try<By> {
  time: number
  owner?: number
  by: By
  /** Of all that was sent. */
  digest?: string
  /** What `find` had found before this was sent; nothing where nobody could tell. */
  before?: LookUp<string>
}

/** After so long (ms) the same is wanted once more. */
const MEMORY = 24 * 3600_000
/** So long (ms) after the reply was lost, the same is another try and no new wish. */
const AT_ONCE = 3 * 60_000

/** Tells what was found from all others: what else a record says may change. */
const markOf = (found: unknown) =>
  JSON.stringify(found, (_, value: unknown) => (isRecord(value) && value.id !== undefined ? value.id : value))

/** Some servers only say yes, and nothing of what was made. */
const isBare = (made: unknown) => made == null || made === '' || (typeof made === 'object' && !Object.keys(made).length)

/** For a `create` that is answered with a record: servers that say yes in words don't say what was made. */
export async function recordOf<Made extends object>(answer: Promise<Made | null>): Promise<Made | undefined> {
  const made = await answer
  return isRecord(made) ? made : undefined
}

const underWay = new Map<string, Promise<unknown>>()

/**
 * For everything that a tap creates at the servers: an order, a sign-up, a post. A reply that gets lost says
 * neither yes nor no, so before anything is sent again it is looked for, also after a reload and by whoever has left
 * the page and fills it in anew.
 */
export function useCreation<Values extends unknown[], Made, By extends unknown[] = [], Found = never>(
  describe: (...values: Values) => Creation<By, Made, Found>,
) {
  type Result = Outcome<Made, Found>
  type Described = Creation<By, Result, Result>
  const page = usePage()

  const look = ({ find }: Described, by: By) => find && lookUp(() => find(...by))

  /** What has come of an earlier try. */
  async function outcomeOf(key: string, { by, before }: Try<By>, described: Described) {
    try {
      const made = await (underWay.get(key) as Promise<Result> | undefined)
      if (!isBare(made)) return { made }
    } catch (error) {
      if (!isLost(error)) return {}
    }
    const now = await look(described, by)
    if (!now || now.isRefused) return { isUnsure: true }
    if (now.found === undefined || markOf(now.found) === before?.found) return {}
    return !before || described.shared ? { isUnsure: true } : { made: now.found }
  }

  async function send(
    key: string,
    sent: Try<By>,
    heldRequest: ReturnType<typeof holdBack<Result>>,
    described: Described,
  ) {
    const { find, where } = described
    const earlierMatch = await look(described, sent.by)
    const before = earlierMatch && { ...earlierMatch, found: markOf(earlierMatch.found) }
    const note = () => writeStorage(key, { ...sent, before, time: Date.now() })
    note()
    underWay.set(key, heldRequest.made)
    heldRequest.send()
    try {
      const reply = await heldRequest.made
      const now = isBare(reply) ? await look(described, sent.by) : undefined
      const isFound = now?.found !== undefined && markOf(now.found) !== before?.found
      removeStorage(key)
      if (isLeft(page) || (isBare(reply) && !isFound)) toast(`已经提交，可以到「${where}」查看`)
      return isFound ? now.found : reply
    } catch (error) {
      if (!isLost(error)) {
        removeStorage(key)
        throw error
      }
      note()
      throw new HttpFailure(
        `request:fail ${find ? '没有收到回复，请再点一次，会先核对是否已经成功' : `没有收到回复，请先到「${where}」查看`}`,
      )
    } finally {
      if (underWay.get(key) === heldRequest.made) underWay.delete(key)
    }
  }

  return oneAtATime(async (...values: Values) => {
    if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
    const described = describe(...values) as Described
    const { where, many, unique, reuse, by = [] as unknown[] as By, name = 'creation' } = described
    const heldRequest = holdBack(() => described.create())
    try {
      if (!heldRequest.sent.length) {
        await heldRequest.made
        throw new Error('Sent too late to be compared')
      }
      const digest = md5.hash(JSON.stringify(heldRequest.sent))
      const former = await reuse?.(digest)
      if (former !== undefined) return former
      const owner = session.vuex_user.id
      const kind = `unanswered:${owner}:${page.route.path}:${name}`
      // Of several, each is remembered by itself: another one that gets through says nothing about it.
      const key = many ? `${kind}:${digest}` : kind
      const earlier = readStorage<Try<By>>(key)
      const isSame = earlier?.digest === digest
      // What was refused may be applied for anew with the same words; what was measured stays the same.
      const isMeasured = many && unique
      const isRemembered = earlier && (Date.now() - earlier.time < MEMORY || isMeasured)
      if (isRemembered && (isSame || !many)) {
        const { made, isUnsure } = await outcomeOf(key, earlier, described)
        if (made !== undefined && isSame && (unique || Date.now() - earlier.time < AT_ONCE)) {
          removeStorage(key)
          return made
        }
        const question = made !== undefined ? arrived(where) : isUnsure && unsure(where)
        if (question && !(await ask(question))) return undefined
      }
      return await send(key, { time: 0, owner, by, digest }, heldRequest, described)
    } finally {
      heldRequest.drop()
    }
  })
}

const choice = { confirmText: '仍要提交', cancelText: '先不提交' }

/** Asks whoever may have done something already. */
export const unsure = (where: string) => ({
  content: `上一次没有收到回复，可能已经成功。请先到「${where}」查看，没有时再提交。`,
  ...choice,
})

/** Asks whoever wants something else now, or has changed their mind. */
const arrived = (where: string) => ({
  content: `上一次提交已经成功，可以到「${where}」查看。这一次也要提交吗？`,
  ...choice,
})
