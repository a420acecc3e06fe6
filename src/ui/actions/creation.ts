import { lookUp, type LookUp } from '@/core/failures'
import { session } from '@/core/session'
import { ask } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { once } from './guards'

interface Creation<Values extends unknown[], Made> {
  /** What it is found by goes in as values. They are kept on the phone until the reply: nothing private. */
  create(...values: Values): Promise<Made>
  /**
   * Looks whether it is there already, by the values that were sent: the form may say something else by now. Without
   * this nobody can tell, and the user decides.
   */
  find?(...sent: Values): Promise<Made | undefined>
  /** `find` may meet an older one that looks the same: it looks before anything is sent, too, and that one is not it. */
  alike?: boolean
  /** Where the user finds what was created. */
  where: string
  /** People make one after another, as with comments: a different one is nothing to ask about. */
  many?: boolean
}

/** Something was sent, and no reply has come. */
interface Try<Values, Made> {
  time: number
  values: Values
  /** What looked the same before; nothing where nobody could tell. */
  before?: LookUp<Made | undefined>
}

/** After so long (ms) the same is wanted once more. */
const MEMORY = 24 * 3600_000

const isEqual = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

const underWay = new Map<string, Promise<unknown>>()

/**
 * For everything that a tap creates at the servers: an order, a sign-up, a post, a run. A reply that gets lost says
 * neither yes nor no, so before anything is sent again it is looked for, also after a reload and by whoever has left
 * the page and fills it in anew. A page that creates several kinds of things gives each a name.
 */
export function useCreation<Values extends unknown[], Made>(
  { create, find, alike, where, many }: Creation<Values, Made>,
  name = 'creation',
) {
  const { path } = usePage().route

  /** What has come of an earlier try. */
  async function outcomeOf(key: string, { values, before }: Try<Values, Made>) {
    try {
      const made = await (underWay.get(key) as Promise<Made> | undefined)
      if (made !== undefined) return { made }
    } catch (error) {
      if (!(error instanceof HttpFailure)) return {}
    }
    const now = find && (await lookUp(() => find(...values)))
    if (!now || now.isRefused) return { isUnsure: true }
    if (now.found === undefined || isEqual(now.found, before?.found)) return {}
    return before ? { made: now.found } : { isUnsure: true }
  }

  async function send(key: string, values: Values) {
    const before = alike && find ? await lookUp(() => find(...values)) : {}
    const sent: Try<Values, Made> = { time: Date.now(), values, before }
    writeStorage(key, sent)
    const reply = create(...values)
    underWay.set(key, reply)
    try {
      const made = await reply
      removeStorage(key)
      return made
    } catch (error) {
      if (!(error instanceof HttpFailure)) removeStorage(key)
      else
        throw new HttpFailure(
          `request:fail ${find ? '没有收到回复，再点一次会先查看是否已经成功' : `没有收到回复，请先到「${where}」查看`}`,
        )
      throw error
    } finally {
      if (underWay.get(key) === reply) underWay.delete(key)
    }
  }

  return once(async (...values: Values) => {
    if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
    const key = `unanswered:${session.vuex_user.id}:${path}:${name}`
    const earlier = readStorage<Try<Values, Made>>(key)
    const isSame = isEqual(earlier?.values, values)
    if (earlier && Date.now() - earlier.time < MEMORY && (isSame || !many)) {
      const { made, isUnsure } = await outcomeOf(key, earlier)
      if (made !== undefined && isSame) return (removeStorage(key), made)
      const question = made !== undefined ? arrived(where) : isUnsure && unsure(where)
      if (question && !(await ask(question))) return undefined
    }
    return send(key, values)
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
