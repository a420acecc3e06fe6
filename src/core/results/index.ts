import { computed, onUnmounted, reactive, shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, tryLater } from '@/platform/http'
import { savePages, useDraft, usePage } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { leadToSignIn } from '../entrance'
import { lookUp, Refusal, SignInNeeded } from '../failures'
import { isRecord, take } from '../records'
import { session, signedIn } from '../session'
import { wayOf, type Purpose, type Saved, type Told } from './ways'

/**
 * What somebody has done before the camera or on a treadmill, on its way to the servers. It outlives its page, a lost
 * network and the app, and arrives once.
 */
interface Result {
  /** When it was done, in ms. */
  readonly time: number
  /** A guest's belongs to whoever signs in next. */
  readonly owner?: number
  readonly purpose: Purpose
  readonly told: Told
  /** The user's figures at the servers before it was sent. */
  mark?: string
  /** It was sent, and without such figures nobody can tell whether it has arrived: it waits for the user's word. */
  isUnsure?: boolean
  /** Why it is not there yet. */
  failure?: string
  saved?: Saved
  /** What came beside a no. */
  refused?: Saved
}

/** Where they are stored. */
export const RESULTS = 'results'
const SAVED = 'resultSaved'
const DAY = 86_400_000
const UNSURE = '网络断了，不确定成绩有没有保存'
const LATER = '成绩还没有保存，有网络时会自动保存'

/** The storage is the one truth: other tabs of the browser take and send results, too. */
function stored() {
  const list = readStorage<Result[]>(RESULTS)
  // One whose page went with the app is asked about no more.
  return Array.isArray(list) ? list.filter(({ isUnsure, time }) => !isUnsure || time > Date.now() - DAY) : []
}
const isOther =
  ({ time }: Result) =>
  (result: Result) =>
    result.time !== time
const keep = (result: Result) =>
  writeStorage(
    RESULTS,
    [...stored().filter(isOther(result)), result].sort((a, b) => a.time - b.time),
  )
function forget(result: Result) {
  const others = stored().filter(isOther(result))
  writeStorage(RESULTS, others.length ? others : undefined)
}

/** The results whose pages are open, by their times: these pages say how it goes. */
const open = new Map<number, Result>()

function fail(result: Result, words: string) {
  if (result.failure !== words && !open.has(result.time)) toast(words)
  result.failure = words
  keep(result)
}

/** Sends what the calling page was handed, unless it is to count for nothing, and tells how it stands. */
export function useResult(purpose?: Purpose) {
  const { handed } = usePage()
  const kept = useDraft({ time: Date.now(), saved: undefined as Saved | undefined })
  const { time } = kept
  const result = shallowRef<Result>()

  function send() {
    if (!purpose) return
    // After a reload it is there already.
    const known = result.value ?? stored().find(result => result.time === time)
    const mine = reactive<Result>(known ?? { time, owner: session.vuex_user.id, purpose, told: { ...handed } })
    if (mine.isUnsure) mine.failure = UNSURE
    open.set(time, mine)
    result.value = mine
    keep(mine)
    if (signedIn()) void sendResults()
    else waitForSignIn(mine)
  }
  // An address may say anything: only what the training handed over is sent.
  if (handed.num && !kept.saved) send()

  watch(
    () => result.value?.saved,
    saved => {
      kept.saved = saved
      savePages()
    },
  )
  onUnmounted(() => {
    open.delete(time)
    // Nobody is left to give their word.
    if (result.value?.isUnsure) forget(result.value)
  })
  return reactive({
    time,
    /** The days that the servers count, whether they took the result or not. */
    clockIn: computed(() => (kept.saved ?? result.value?.refused)?.userClockIn),
    failure: computed(() => result.value?.failure),
    isUnsure: computed(() => !!result.value?.isUnsure),
    sendAgain() {
      if (result.value) result.value.isUnsure = false
      send()
    },
  })
}
export type SentResult = ReturnType<typeof useResult>

/** For what its page could not save: it arrives without the page. `mark` is of before it was first sent. */
export function sendLater(purpose: Purpose, told: Told, mark?: string) {
  keep({ time: Date.now(), owner: session.vuex_user.id, purpose, told, mark })
  void sendResults()
}

/** Runs whenever a result has reached the servers: boards and progress are others then. */
export const onResultSaved = (renew: () => unknown) => onUnmounted(events.on(SAVED, renew))

let sending: Promise<void> | undefined

/** Sends what waits, in the order in which it was done. */
export const sendResults = () => (sending ??= alone(sendAll).finally(() => (sending = undefined)))

/** One tab at a time: two would count a result twice. */
const alone = (run: () => Promise<void>) => (navigator.locks ? navigator.locks.request(RESULTS, run) : run())

// Also what an earlier start of the app has left.
watch(
  () => [session.vuex_token, session.vuex_user.id],
  () => void sendResults(),
  { immediate: true },
)

const isOurs = ({ owner }: Result) => owner === undefined || owner === session.vuex_user.id

/** Whether the user has any that wait. */
export const hasResults = () => stored().some(isOurs)

async function sendAll() {
  const next = () => {
    const waiting = stored().find(result => isOurs(result) && !result.isUnsure)
    return waiting && (open.get(waiting.time) ?? waiting)
  }
  for (let result = next(); result && signedIn(); result = next()) {
    try {
      const saved = await send(result)
      if (saved !== false && (!wayOf(result.purpose).quiet || result.failure)) toast('保存成功')
      Object.assign(result, { saved: saved || {}, failure: undefined, isUnsure: false })
      forget(result)
      events.emit(SAVED)
    } catch (error) {
      if (error instanceof SignInNeeded) return waitForSignIn(result)
      if (error instanceof HttpFailure) {
        fail(result, result.isUnsure ? UNSURE : LATER)
        if (result.isUnsure && !open.has(result.time)) forget(result)
        return tryLater(sendResults)
      }
      if (!(error instanceof Refusal)) throw error
      if (isRecord(error.data)) result.refused = take<Saved>(error.data, {})
      fail(result, ['发生错误，保存失败', error.message].filter(Boolean).join('：'))
      forget(result)
    }
  }
}

async function send(result: Result) {
  const { mark, save } = wayOf(result.purpose)
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  if (mark) {
    const seen = await lookUp(() => mark(result.told))
    const now = seen && JSON.stringify(seen.found ?? null)
    // Once it was sent, it waits until somebody can tell. Before, and where not even the question got through, it goes.
    if (result.mark !== undefined && !now) throw new HttpFailure('request:fail 网络连接失败')
    if (result.mark !== undefined && result.mark !== now) return undefined
    result.mark = now
  } else result.isUnsure = true
  // Should the app end now, the next start knows.
  keep(result)
  try {
    return await save(result.told)
  } catch (error) {
    if (!(error instanceof HttpFailure)) Object.assign(result, { isUnsure: false, mark: undefined })
    throw error
  }
}

function waitForSignIn(result: Result) {
  fail(result, '登录后会自动保存成绩')
  leadToSignIn()
}
