import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, tryLater } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { formatDate } from '../dates'
import { leadToSignIn } from '../entrance'
import { isExpected, lookUp, Refusal, SignInNeeded } from '../failures'
import { isRecord, take } from '../records'
import { session, signedIn } from '../session'
import { FilmLost, wayOf, type Purpose, type Saved, type Told } from './ways'

/**
 * What somebody has done before the camera or on a treadmill, on its way to the servers. It outlives its page, a lost
 * network and the app, and arrives once.
 */
export interface Result {
  /** When it was done, in ms. */
  readonly time: number
  /** A guest's belongs to whoever signs in next. */
  readonly owner?: number
  purpose: Purpose
  readonly told: Told
  /** It may have arrived: the user's figures at the servers before it was sent. */
  mark?: string
  /** How often it was put off. What fails again and again lets the others go first. */
  tries?: number
  /** Its film got lost on the way: when it makes sense to send that again, in ms. */
  rests?: number
  /** It waits for the user's word: it was refused, or nobody can tell whether it has arrived. */
  asks?: 'refused' | 'unsure'
  /** Why it is not there yet. */
  failure?: string
  saved?: Saved
  /** What came beside a no. */
  refused?: Saved
}

/** Where they are stored. */
export const RESULTS = 'results'
export const SAVED = 'resultSaved'
const DAY = 86_400_000
const UNSURE = '网络断了，不确定成绩有没有保存'
const LATER = '成绩还没有保存，有网络时会自动保存'
const TODAY = '。今天保存的才计入今天'

/** The storage is the one truth: other tabs of the browser take and send results, too. */
export function stored() {
  const list = readStorage<Result[]>(RESULTS)
  return Array.isArray(list) ? (list.filter(isRecord) as Result[]) : []
}
const isOther =
  ({ time }: Result) =>
  (result: Result) =>
    result.time !== time
export const keep = (result: Result) =>
  writeStorage(
    RESULTS,
    [...stored().filter(isOther(result)), result].sort((a, b) => a.time - b.time),
  )
function forget(result: Result) {
  const others = stored().filter(isOther(result))
  writeStorage(RESULTS, others.length ? others : undefined)
}

/** The results whose pages are open, by their times: these pages say how it goes. */
export const open = new Map<number, Result>()

function fail(result: Result, words: string) {
  if (result.failure !== words && !open.has(result.time)) toast(words)
  result.failure = words
  keep(result)
}

let sending: Promise<void> | undefined

/** Sends what waits, in the order in which it was done. */
export const sendResults = () => (sending ??= alone(sendAll).finally(() => (sending = undefined)))

/** One tab at a time: two would count a result twice. */
const alone = (run: () => Promise<void>) => (navigator.locks ? navigator.locks.request(RESULTS, run) : run())

const isOurs = ({ owner }: Result) => owner === undefined || owner === session.vuex_user.id

/** Whether the user has any that wait. */
export const hasResults = () => stored().some(isOurs)

/** Each goes once a round, so that one that fails holds up no other. */
async function sendAll() {
  stored().filter(isForsaken).forEach(goOn)
  const tried = new Set<number>()
  const next = () => {
    const [first] = stored()
      .filter(result => isOurs(result) && !result.asks && !tried.has(result.time) && !isResting(result))
      // What may have arrived comes first: any other changes the figures that tell.
      .sort((a, b) => Number(isPending(b)) - Number(isPending(a)) || (a.tries ?? 0) - (b.tries ?? 0))
    return first && (open.get(first.time) ?? first)
  }
  for (let result = next(); result && signedIn(); result = next()) {
    try {
      if (!isPending(result)) {
        tried.add(result.time)
        finish(result, await send(result))
      } else if (await hasArrived(result)) finish(result)
    } catch (error) {
      if (error instanceof SignInNeeded) return waitForSignIn(result)
      if (error instanceof Refusal) refuse(result, error)
      else putOff(result, error)
      if (isPending(result)) break
    }
  }
  if (signedIn() && stored().some(result => isOurs(result) && !result.asks)) tryLater(sendResults)
}

const isPending = ({ mark }: Result) => mark !== undefined
const isResting = (result: Result) => !isPending(result) && (result.rests ?? 0) > Date.now()

/** The user's figures at the servers, as a text; nothing where these can't tell. */
async function figuresFor({ purpose, told }: Result) {
  const seen = await lookUp(() => wayOf(purpose).mark(told), { waits: true })
  return seen && JSON.stringify(seen.found ?? null)
}

async function hasArrived(result: Result) {
  const now = await figuresFor(result)
  if (now === undefined) throw new HttpFailure('request:fail 网络连接失败')
  if (now !== result.mark) return true
  result.mark = undefined
  keep(result)
  return false
}

/** Answers false for what is not to be saved. */
async function send(result: Result) {
  const { prepare, save } = wayOf(result.purpose)
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  if (prepare && !(await prepare(result.told))) return false
  result.mark = await figuresFor(result)
  if (!isPending(result)) result.asks = 'unsure'
  // Should the app end now, the next start knows.
  keep(result)
  try {
    return await save(result.told)
  } catch (error) {
    if (!(error instanceof HttpFailure)) Object.assign(result, { asks: undefined, mark: undefined })
    throw error
  }
}

function finish(result: Result, saved?: Saved | null | false) {
  const { words = '保存成功' } = wayOf(result.purpose)
  if (saved !== false) toast(words || (result.failure ? '保存成功' : ''))
  Object.assign(result, { saved: saved || {}, failure: undefined, asks: undefined })
  forget(result)
  events.emit(SAVED)
}

function putOff(result: Result, error: unknown) {
  if (!isExpected(error)) reportError(error)
  // Nothing is wrong with one that only found no network. Any other would go up again and again, on the user's data.
  if (!(error instanceof HttpFailure) || error.isAnswered || error instanceof FilmLost) {
    result.tries = Math.min(5, (result.tries ?? 0) + 1)
    result.rests = Date.now() + 10_000 * 3 ** result.tries
  }
  const isOfToday = wayOf(result.purpose).isOfToday?.(result.told)
  fail(result, result.asks ? UNSURE : isOfToday ? LATER + TODAY : LATER)
  if (result.asks && !open.has(result.time)) goOn(result)
}

function refuse(result: Result, { data, message }: Refusal) {
  if (isRecord(data)) result.refused = take<Saved>(data, {})
  result.asks = 'refused'
  if (open.has(result.time)) return fail(result, ['发生错误，保存失败', message].filter(Boolean).join('：'))
  const { told, purpose, time } = result
  const what = `${formatDate(time, 'MM月dd日 hh:mm')} ${told.name ?? '运动'}：${message || '没有成功'}。`
  const question = wayOf(purpose).instead
    ? { title: '成绩没有计入', content: `${what}这次运动会存入运动历史记录。` }
    : { title: '成绩没有保存', content: what }
  void ask({ ...question, showCancel: false })
  goOn(result)
}

/** Its page has gone for good, and nobody says any more how it goes on. */
const isForsaken = (result: Result) =>
  isOurs(result) && !!result.asks && !open.has(result.time) && result.time < Date.now() - DAY

/** Better there twice than not at all; what its event has refused stays a training of the user's. */
export function goOn(result: Result) {
  const { instead } = wayOf(result.purpose)
  if (result.asks === 'refused' && !instead) return forget(result)
  if (result.asks === 'refused') result.purpose = instead!
  keep(Object.assign(result, { asks: undefined, failure: undefined }))
}

export function waitForSignIn(result: Result) {
  fail(result, '登录后会自动保存成绩')
  leadToSignIn()
}

// Also what an earlier start of the app has left.
watch(
  () => [session.vuex_token, session.vuex_user.id],
  () => void sendResults(),
  { immediate: true },
)
