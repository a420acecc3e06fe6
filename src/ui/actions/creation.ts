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

/** What a tap creates, such as an order, with the values of that moment. */
export interface Creation<By extends unknown[], Made, Found = never> {
  /** Where the user finds what was created. */
  where: string
  /**
   * Sends the request, and does so at once, so that it can be compared with an earlier try whose reply got lost:
   * pictures, for example, must be uploaded before. It must not fail any more once the servers have said yes. If their
   * reply doesn't say what was made, return undefined: `find` then looks for it.
   */
  create(): Promise<Made>
  /** What `find` searches by. Nothing private, as it is stored on the phone until the reply. */
  by?: [...By]
  /**
   * Looks whether an earlier try has arrived, by the values that were sent then: the form may have changed since. If
   * several records look the same, return the `newest`, with its `id`: it counts only if it wasn't there before the
   * try. Without `find`, the user is asked.
   */
  find?(...by: By): Promise<Found | undefined>
  /** Returns what an earlier, identical request has created, if that is still valid. */
  reuse?(digest: string): Promise<Found | undefined>
  /** Users make several in a row, such as comments: they are asked only if the same one is sent again. */
  many?: boolean
  /**
   * For things that nobody wants twice, such as a place in a race: if an earlier try has arrived, its result is
   * returned, however old it is.
   */
  unique?: boolean
  /** Other users may make the same, and `find` can't tell whose it finds: so the user is asked. */
  shared?: boolean
  /** A page that creates several kinds of things gives each a name. */
  name?: string
}

/** A record from `find` may lack fields of the reply, such as the servers' message. */
type Outcome<Made, Found> = Made | (Found & { [Name in Exclude<keyof Made, keyof Found>]?: undefined })

/** A request that has no reply yet. */
interface Try<By> {
  time: number
  owner?: number
  by: By
  /** Hash of all that was sent. */
  digest?: string
  /** What `find` returned before this was sent; undefined if it couldn't tell. */
  before?: LookUp<string>
}

/** After this, a try without a reply is forgotten. */
const REMEMBERED_MS = 24 * 3600_000
/** Within this time after a lost reply, the same request is taken for a retry. Later the user is asked. */
const RETRY_MS = 3 * 60_000

/** Text by which a found record is recognised: only its id, as other fields may change. */
const markOf = (found: unknown) =>
  JSON.stringify(found, (_, value: unknown) => (isRecord(value) && value.id !== undefined ? value.id : value))

/** Whether a reply doesn't say what was made: some servers only say yes. */
const isBare = (made: unknown) => made == null || made === '' || (typeof made === 'object' && !Object.keys(made).length)

/** For `create`: the reply if it is a record, and undefined if it is only a message. */
export async function recordOf<Made extends object>(answer: Promise<Made | null>): Promise<Made | undefined> {
  const made = await answer
  return isRecord(made) ? made : undefined
}

const requestsUnderWay = new Map<string, Promise<unknown>>()

/**
 * Creates something at the servers when the user taps, such as an order, a sign-up or a post, and only once. After a
 * lost reply it looks whether the first try has arrived before it sends another, also after a reload, or when the user
 * has left the page and fills it in anew.
 */
export function useCreation<Values extends unknown[], Made, By extends unknown[] = [], Found = never>(
  describe: (...values: Values) => Creation<By, Made, Found>,
) {
  type Result = Outcome<Made, Found>
  type Described = Creation<By, Result, Result>
  const page = usePage()

  const look = ({ find }: Described, by: By) => find && lookUp(() => find(...by))

  /** Returns what an earlier try has made, or `isUnsure` if that is unknown, or neither if the try has failed. */
  async function outcomeOf(key: string, { by, before }: Try<By>, described: Described) {
    try {
      const made = await (requestsUnderWay.get(key) as Promise<Result> | undefined)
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
    requestsUnderWay.set(key, heldRequest.made)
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
      if (requestsUnderWay.get(key) === heldRequest.made) requestsUnderWay.delete(key)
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
      // With `many`, each request is remembered separately: the success of another says nothing about it.
      const key = many ? `${kind}:${digest}` : kind
      const earlier = readStorage<Try<By>>(key)
      const isSame = earlier?.digest === digest
      // A measured result never changes, so it is remembered for ever. An application may be repeated after a refusal.
      const isMeasured = many && unique
      const isRemembered = earlier && (Date.now() - earlier.time < REMEMBERED_MS || isMeasured)
      if (isRemembered && (isSame || !many)) {
        const { made, isUnsure } = await outcomeOf(key, earlier, described)
        if (made !== undefined && isSame && (unique || Date.now() - earlier.time < RETRY_MS)) {
          removeStorage(key)
          return made
        }
        const question = made !== undefined ? arrived(where) : isUnsure && unsureQuestion(where)
        if (question && !(await ask(question))) return undefined
      }
      return await send(key, { time: 0, owner, by, digest }, heldRequest, described)
    } finally {
      heldRequest.drop()
    }
  })
}

const choice = { confirmText: '仍要提交', cancelText: '先不提交' }

/** Question for when an earlier try may have arrived. */
export const unsureQuestion = (where: string) => ({
  content: `上一次没有收到回复，可能已经成功。请先到「${where}」查看，没有时再提交。`,
  ...choice,
})

/** Question for when an earlier try has arrived: does the user want another one? */
const arrived = (where: string) => ({
  content: `上一次提交已经成功，可以到「${where}」查看。这一次也要提交吗？`,
  ...choice,
})
