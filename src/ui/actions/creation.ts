import md5 from 'spark-md5'
import { holdBack } from '@/core/api/held'
import { isReplyLost } from '@/core/api/failures'
import { lookUp, type LookUpResult } from '@/core/api/look-up'
import { isRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { ask, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { hasUserLeft, usePage } from '@/platform/pages'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { oneAtATime } from './guards'

/** How to create something, such as an order, with the values that the page had when the user tapped. */
export interface Creation<By extends unknown[], Made, Found = never> {
  /** Name of the page or list where the user finds what was created. Messages refer to it. */
  where: string
  /**
   * Sends the request at once, not after an `await`: pictures, for example, must already be uploaded. The app holds the
   * request back, and first compares it with an earlier one whose reply got lost. Once the servers have accepted the
   * request, `create` must not fail any more. If their reply doesn't say what was created, return undefined: `find`
   * then looks for it.
   */
  create(): Promise<Made>
  /** The values by which `find` searches. Nothing private, as they are stored on the phone until the reply. */
  by?: [...By]
  /**
   * Returns what an earlier request has created, if it has arrived. Search by the arguments: they are the values that
   * were sent then, and the form may have changed since. If several records match, return the `newest` with its `id`,
   * as a record that existed before that request doesn't count. Without `find`, the user decides whether to submit
   * again.
   */
  find?(...by: By): Promise<Found | undefined>
  /** Returns what an earlier, identical request has created, if that is still valid. */
  reuse?(digest: string): Promise<Found | undefined>
  /**
   * Whether users create several things of this kind in a row, such as comments. An earlier request without a reply
   * then matters only if it was identical.
   */
  many?: boolean
  /**
   * Whether nobody wants the same thing twice, such as a place in a race. If an earlier, identical request has
   * succeeded, its result is returned, even if that was longer than `RETRY_MS` ago.
   */
  unique?: boolean
  /**
   * Whether `find` may return what another user has created. If it finds something new, the user decides whether to
   * submit again.
   */
  shared?: boolean
  /** Needed if one page creates several kinds of things: tells their requests apart. */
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
  /** The result of `find` before this request was sent; undefined if it is unknown. */
  before?: LookUpResult<string>
}

/** After this time, a request without a reply is forgotten. */
const REMEMBERED_MS = 24 * 3600_000
/**
 * For this long after a lost reply, the same request counts as a retry. Later, the user is asked whether to submit
 * again.
 */
const RETRY_MS = 3 * 60_000

/** Text by which a found record is recognised: only its id, as other fields may change. */
const markOf = (found: unknown) =>
  JSON.stringify(found, (_, value: unknown) => (isRecord(value) && value.id !== undefined ? value.id : value))

/** Whether a reply doesn't say what was created: some servers only confirm the request. */
const isBare = (made: unknown) => made == null || made === '' || (typeof made === 'object' && !Object.keys(made).length)

/** For `create`: the reply if it is a record, and undefined if it is only a message. */
export async function createdRecord<Made extends object>(answer: Promise<Made | null>): Promise<Made | undefined> {
  const made = await answer
  return isRecord(made) ? made : undefined
}

/** Hash of all that a request sends, to compare it with an earlier one. */
async function digestOf({ sent, made }: ReturnType<typeof holdBack>) {
  if (!sent.length) {
    await made
    throw new Error('Sent too late to be compared')
  }
  return md5.hash(JSON.stringify(sent))
}

/** A submission that has created something. If the servers haven't said what, `made` is empty. */
interface Submission {
  digest: string
  made: unknown
}

/**
 * What is being submitted, by the key of its request. Each promise resolves to undefined if nothing was created. On a
 * weak network this takes long, and the user may leave the page and submit again meanwhile: the new submission then
 * waits for this one.
 */
const underWay = new Map<string, Promise<Submission | undefined>>()

/**
 * Creates something on the servers, such as an order, a sign-up or a post, and only once. If the reply gets lost, the
 * next try first looks whether the earlier one has succeeded, even if the page was reloaded or opened anew meanwhile.
 */
export function useCreation<Values extends unknown[], Made, By extends unknown[] = [], Found = never>(
  describe: (...values: Values) => Creation<By, Made, Found>,
) {
  type Result = Outcome<Made, Found>
  type Described = Creation<By, Result, Result>
  const page = usePage()

  const look = ({ find }: Described, by: By) => find && lookUp(() => find(...by))
  /** Whether something that `find` has found was created by the request, and wasn't there before. */
  const isNew = (found: Result | undefined, before: Try<By>['before']) =>
    found !== undefined && markOf(found) !== before?.found

  /**
   * Returns what an earlier request has created as `made`, or `isUnsure` if that is unknown. Returns neither if the
   * request has failed.
   */
  async function outcomeOf({ by, before }: Try<By>, described: Described) {
    const now = await look(described, by)
    if (!now || now.isRefused) return { isUnsure: true }
    if (!isNew(now.found, before)) return {}
    return !before || described.shared ? { isUnsure: true } : { made: now.found }
  }

  /**
   * Checks whether an earlier request matters for this one. Returns what it has created as `made` if this one only
   * repeats it, or the question whether to submit again. Returns neither if this one can be sent. `last` is the
   * submission for which this one has waited, if that has created something.
   */
  async function compareWithEarlier(key: string, digest: string, described: Described, last?: Submission) {
    const { where, many, unique } = described
    if (last) {
      const isKnown = last.digest === digest && !isBare(last.made)
      return isKnown ? { made: last.made as Result } : { question: arrivedQuestion(where) }
    }

    const earlier = readStorage<Try<By>>(key)
    if (!earlier) return {}
    const isOlderThan = (ms: number) => Date.now() - earlier.time >= ms
    // The request for a measured result is remembered for ever, as the result never changes. Others are forgotten after
    // a day: an application, for example, may be repeated after a refusal.
    const isMeasured = many && unique
    if (isOlderThan(REMEMBERED_MS) && !isMeasured) return {}
    const { made, isUnsure } = await outcomeOf(earlier, described)
    if (isUnsure) return { question: unsureQuestion(where) }
    if (made === undefined) return {}
    const isRetry = earlier.digest === digest && (unique || !isOlderThan(RETRY_MS))
    if (!isRetry) return { question: arrivedQuestion(where) }
    removeStorage(key)
    return { made }
  }

  /** Sends a request that was held back, and remembers it until there is a reply. */
  async function send(
    key: string,
    sent: Try<By>,
    heldRequest: ReturnType<typeof holdBack<Result>>,
    described: Described,
  ) {
    const { find, where } = described
    const earlierMatch = await look(described, sent.by)
    const before = earlierMatch && { ...earlierMatch, found: markOf(earlierMatch.found) }
    const remember = () => writeStorage(key, { ...sent, before, time: Date.now() })
    remember()
    heldRequest.send()
    let reply: Result
    try {
      reply = await heldRequest.made
    } catch (error) {
      if (!isReplyLost(error)) {
        removeStorage(key)
        throw error
      }
      remember()
      const next = find && !hasUserLeft(page) ? '请再点一次，会先核对是否已经成功' : `请先到「${where}」查看`
      throw new HttpFailure(`request:fail 没有收到回复，${next}`)
    }
    const found = isBare(reply) ? (await look(described, sent.by))?.found : undefined
    removeStorage(key)
    return isNew(found, before) ? found : reply
  }

  return oneAtATime(async (...values: Values) => {
    if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
    const described = describe(...values) as Described
    const { where, many, reuse, by = [] as unknown[] as By, name = 'creation' } = described
    const heldRequest = holdBack(() => described.create())
    try {
      const digest = await digestOf(heldRequest)
      const owner = session.vuex_user.id
      const kind = `unanswered:${owner}:${page.route.path}:${name}`
      // With `many`, each request is remembered under its own key: the success of one says nothing about the others.
      const key = many ? `${kind}:${digest}` : kind
      const submit = async () => {
        const last = await underWay.get(key)
        const former = await reuse?.(digest)
        if (former !== undefined) return { digest, made: former }

        const { made: found, question } = await compareWithEarlier(key, digest, described, last)
        if (question && !(await ask(question))) return undefined
        const made = found ?? (await send(key, { time: 0, owner, by, digest }, heldRequest, described))
        if (hasUserLeft(page) || isBare(made)) toast(`已经提交，可以到「${where}」查看`)
        return { digest, made }
      }
      const submitted = submit()
      const end = submitted.catch(() => undefined)
      underWay.set(key, end)
      return (await submitted.finally(() => underWay.get(key) === end && underWay.delete(key)))?.made
    } finally {
      heldRequest.drop()
    }
  })
}

const choice = { confirmText: '仍要提交', cancelText: '先不提交' }

/** The question whether to submit again. The reply to the earlier request got lost, so it may have succeeded. */
export const unsureQuestion = (where: string) => ({
  content: `上一次没有收到回复，可能已经成功。请先到「${where}」查看，没有时再提交。`,
  ...choice,
})

/** The question whether to submit again. The earlier request has succeeded. */
const arrivedQuestion = (where: string) => ({
  content: `上一次提交已经成功，可以到「${where}」查看。这一次也要提交吗？`,
  ...choice,
})
