import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, retryPauseMs, tryLater } from '@/platform/http'
import { withLock } from '@/platform/locks'
import { pageStack, savePages } from '@/platform/pages'
import { watchStorage, writeStorage } from '@/platform/storage'
import { formatDate } from '../dates'
import { isOccupied, leadToSignIn } from '../entrance'
import { isExpected, Refusal, SignInNeeded } from '../failures'
import { leisure } from '../leisure'
import { lookUpWell } from '../look-up'
import { isRecord, readKept, take } from '../records'
import { session, signedIn } from '../session'
import { isMeasuredNow } from '../runs/measuring'
import { isRecording } from '../runs/recording'
import { forgetWorkout, holdRun } from '../runs/stored'
import type { Figures, Saved, ResultTexts } from './way'
import { lacksFilm, sendFilm, wayOf, type Purpose } from './ways'

/**
 * A training before the camera, or a workout outside of events, that the servers don't have yet. The phone keeps it
 * until they do, and sends it so that it counts only once.
 *
 * With `mark`, it was sent and no reply has come. With `asks`, the user has to decide. With `saved`, the servers have
 * it, and it is no longer stored. With none of these it waits to be sent, but not before `rests`.
 */
export interface Result {
  /** When it was done, or when the workout began, in ms. */
  readonly time: number
  /** The user who did it. A guest's result has none, and goes to the user who signs in next. */
  readonly owner?: number
  purpose: Purpose
  told: ResultTexts
  /** The user's figures at the servers before it was sent. After a lost reply they tell whether it has arrived. */
  mark?: string
  /** Failed tries, not counting those without a network. Results with fewer are sent first. */
  tries?: number
  /** When the next try makes sense, in ms. */
  rests?: number
  /** The user has to decide: the servers refused it, or it is unknown whether they have it. */
  asks?: 'refused' | 'unsure'
  /** Why it isn't saved yet, in words for the user. */
  failure?: string
  saved?: Saved
  /** Data that came with a refusal. */
  refused?: Saved
}

export const RESULTS_KEY = 'results'
export const SAVED_EVENT = 'resultSaved'
/** While the servers refuse a result, the user is asked once in so many tries whether to keep it. */
const TRIES_PER_QUESTION = 10
const CHECKING = '没有收到回复。如果成绩没有保存，会自动保存'
const UNSURE = '网络断了，不确定成绩有没有保存'
const LATER = '成绩还没有保存，有网络时会自动保存'
const TODAY = '。今天之内保存成功，才计入今天的成绩'

/** Always read anew, as other tabs of the browser add and send results, too. */
export const storedResults = () =>
  readKept<Result[]>(RESULTS_KEY, [{ told: {} }]).filter(({ purpose }) => !!wayOf(purpose))
const isOther =
  ({ time }: Result) =>
  (result: Result) =>
    result.time !== time
export const storeResult = (result: Result) =>
  writeStorage(
    RESULTS_KEY,
    [...storedResults().filter(isOther(result)), result].sort((a, b) => a.time - b.time),
  )
/** Removes a result that waits. The workout that it came from stays, and can go on. */
export function removeResult(result: Result) {
  const others = storedResults().filter(isOther(result))
  writeStorage(RESULTS_KEY, others.length ? others : undefined)
}
function forget(result: Result) {
  removeResult(result)
  forgetWorkout(result.time)
}

/** By `time`: results whose pages are open, and show how the sending goes. */
export const openResults = new Map<number, Result>()

/** Another tab may have sent an open result: its page here must say so, and not offer to send it again. */
watchStorage(RESULTS_KEY, () => {
  for (const result of openResults.values())
    if (!current(result.time) && !result.saved) {
      markSaved(result)
      events.emit(SAVED_EVENT)
    }
})

/** What a page remembers of its result through a reload. */
export interface KeptResult {
  time: number
  isSent: boolean
  saved?: Saved
  told?: ResultTexts
}

/** The page's own record of a result. After a reload, the result may be saved before its page is drawn. */
const keptByPage = (time: number) =>
  pageStack.value
    .flatMap(({ kept }) => Object.values(kept) as (Partial<KeptResult> | undefined)[])
    .find(kept => kept?.isSent && kept.time === time)

function markSaved(sent: Result, saved: Saved = {}) {
  // A page that has opened meanwhile has a copy of its own.
  const result = openResults.get(sent.time) ?? sent
  Object.assign(result, { saved, failure: undefined, asks: undefined })
  Object.assign(keptByPage(result.time) ?? {}, { saved, told: result.told })
  savePages()
}

function noteFailure(result: Result, words: string) {
  if (result.failure !== words && !openResults.has(result.time)) toast(words)
  result.failure = words
  storeResult(result)
}

let sending: Promise<void> | undefined

/** Sends all waiting results. Only one tab at a time does so, or a result would count twice. */
export const sendResults = () => (sending ??= withLock(RESULTS_KEY, sendAll))

const isOurs = ({ owner }: Result) => owner === undefined || owner === session.vuex_user.id

/** Whether any of the user's results still have to reach the servers. */
export const hasResults = () => storedResults().some(isOurs)

/** The stored result. If its page is open, the page's copy is updated: another tab may have changed the result. */
function current(time: number) {
  const kept = storedResults().find(result => result.time === time)
  const shown = openResults.get(time)
  const cleared = { mark: undefined, asks: undefined, failure: undefined, tries: undefined, rests: undefined }
  return kept && shown ? Object.assign(shown, cleared, kept) : kept
}

/** Tries each result once, so that one that fails doesn't hold up the others. */
async function sendAll() {
  try {
    await goOnForsaken()
    const tried = new Set<number>()
    const waiting = () => storedResults().filter(result => isOurs(result) && !result.asks && !isResting(result))
    if (signedIn()) for (const result of waiting().filter(lacksFilm)) void bringFilm(result)
    const next = () => {
      const [first] = waiting()
        .filter(result => !tried.has(result.time) && !lacksFilm(result))
        .sort((a, b) => urgencyOf(b) - urgencyOf(a) || (a.tries ?? 0) - (b.tries ?? 0))
      return first && current(first.time)
    }
    for (let result = next(); result && signedIn(); result = next()) {
      try {
        if (!isPending(result)) {
          tried.add(result.time)
          if (await isItsTurn(result)) finish(result, await send(result))
        } else {
          const saved = await findArrived(result)
          if (saved) finish(result, saved)
        }
      } catch (error) {
        // Another user has signed in meanwhile. The result waits for its owner, and its failure is not shown.
        if (!isOurs(result)) continue
        handleFailure(result, error)
        // The user may still be signed in, if this was the reply to an older session: the next round goes on.
        if (error instanceof SignInNeeded || isPending(result)) break
      }
    }
    if (signedIn() && storedResults().some(result => isOurs(result) && !result.asks)) tryLater(sendResults)
  } finally {
    // Here, and not after the lock is released: a result that is stored from now on needs another round.
    sending = undefined
  }
}

const uploadingFilms = new Set<number>()

/** Uploads the film of a result. Other results don't wait for it. */
async function bringFilm({ time }: Result) {
  if (uploadingFilms.has(time)) return
  uploadingFilms.add(time)
  await withLock(`${RESULTS_KEY} ${time}`, async () => {
    const result = current(time)
    // Another tab may have uploaded it while we waited for the lock.
    if (!result || !lacksFilm(result)) return
    try {
      const pathfullurl = await sendFilm(result.told)
      // Set only now, as `told` may have been replaced during the upload.
      result.told.pathfullurl = pathfullurl
      storeResult(result)
    } catch (error) {
      // With a network, this counts as a failed try: the film may be too large for the servers.
      handleFailure(result, error, navigator.onLine)
    }
  })
  uploadingFilms.delete(time)
  const result = current(time)
  if (result && !lacksFilm(result)) void sendResults()
}

const isPending = ({ mark }: Result) => mark !== undefined
/**
 * A result whose reply got lost comes first: the user's figures tell whether it has arrived, such as the calories burnt
 * so far, and any other result would change them. Then comes the run that the servers measure just now.
 */
const urgencyOf = (result: Result) => (isPending(result) ? 2 : Number(isMeasuredNow(Number(result.told.began))))
const isItsTurn = async ({ purpose, time }: Result) =>
  !wayOf(purpose).isMeasured || openResults.has(time) || !(await isRecording())
const isResting = (result: Result) => !isPending(result) && (result.rests ?? 0) > Date.now()

/** The user's figures at the servers, as JSON; undefined where the servers don't tell them. */
async function figuresFor(result: Result) {
  const { purpose, told } = result
  const seen = await lookUpWell(() => wayOf(purpose).mark(told))
  // If another user has signed in meanwhile, these are their figures, and the result would be sent in their name.
  if (!isOurs(result)) throw new SignInNeeded()
  return seen && JSON.stringify(seen.found ?? null)
}

/** Returns what was saved, if the user's figures show that the result has arrived. */
function savedIn(now: string | undefined, { purpose, told, mark = '{}' }: Result): Saved | undefined {
  if (now === undefined || now === mark) return undefined
  const { isSeen } = wayOf(purpose)
  const [before, figures] = [mark, now].map(text => JSON.parse(text) as Figures | null)
  if (isSeen && !isSeen(before ?? {}, figures, told)) return undefined
  // Several records may look the same: this result's is the new one.
  return { id: figures?.ids?.find(id => before?.ids?.includes(id) === false) }
}

async function findArrived(result: Result) {
  const now = await figuresFor(result)
  const saved = savedIn(now, result)
  if (saved) return saved
  result.mark = undefined
  if (now === undefined) {
    result.asks = 'unsure'
    throw new HttpFailure('request:fail 网络请求错误！', '')
  }
  storeResult(result)
  return undefined
}

/** Sends a result and returns what was saved, or false if the result is not to be saved. */
async function send(result: Result) {
  const { prepare, save } = wayOf(result.purpose)
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  // A guest's result belongs to this user from now on.
  if (result.owner === undefined) storeResult(Object.assign(result, { owner: session.vuex_user.id }))
  const checkTurn = async () => {
    if (!isOurs(result) || !(await isItsTurn(result))) throw new HttpFailure('request:fail')
  }
  const told = prepare ? await prepare(result.told, checkTurn) : result.told
  if (!told) return false
  // Stored at once, because `current` may overwrite an open result with the stored one at any time.
  storeResult(Object.assign(result, { told }))
  result.mark = await figuresFor(result)
  if (!isPending(result)) result.asks = 'unsure'
  // If the app closes during the request, its next start knows that the result may have arrived.
  storeResult(result)
  try {
    return await save(result.told)
  } catch (error) {
    if (!(error instanceof HttpFailure)) Object.assign(result, { asks: undefined, mark: undefined })
    // Perhaps only the reply got lost. If the result isn't there yet, it may still arrive, so it keeps its `mark`.
    const saved = isPending(result) && savedIn(await figuresFor(result), result)
    if (saved) return saved
    throw error
  }
}

function finish(result: Result, saved?: Saved | null | false) {
  const { words = '保存成功' } = wayOf(result.purpose)
  if (saved !== false) toast(words || (result.failure ? '保存成功' : ''))
  markSaved(result, saved || {})
  forget(result)
  events.emit(SAVED_EVENT)
}

/** Handles a failed try. `isItsFault` means that the next try may fail in the same way, so it comes later each time. */
function handleFailure(
  result: Result,
  error: unknown,
  isItsFault = !(error instanceof HttpFailure && error.words === undefined),
) {
  if (error instanceof SignInNeeded) waitForSignIn(result)
  else if (error instanceof Refusal) refuse(result, error)
  else putOff(result, error, isItsFault)
}

function putOff(result: Result, error: unknown, isItsFault: boolean) {
  if (!isExpected(error)) reportError(error)
  if (isItsFault) delayRetry(result)
  const isOfToday = wayOf(result.purpose).isOfToday?.(result.told)
  noteFailure(result, result.asks ? UNSURE : isPending(result) ? CHECKING : isOfToday ? LATER + TODAY : LATER)
  if (result.asks && !openResults.has(result.time)) retryResult(result)
}

function delayRetry(result: Result) {
  result.tries = (result.tries ?? 0) + 1
  result.rests = Date.now() + retryPauseMs(result.tries)
}

function refuse(result: Result, { data, message }: Refusal) {
  if (isRecord(data)) result.refused = take<Saved>(data, {})
  result.asks = 'refused'
  if (openResults.has(result.time))
    return noteFailure(result, ['发生错误，保存失败', message].filter(Boolean).join('：'))
  const { told, purpose, time, tries = 0 } = result
  const what = `${formatDate(time, 'MM月dd日 hh:mm')} ${told.name ?? '运动'}：${message || '没有成功'}。`
  if (wayOf(purpose).instead || !(tries % TRIES_PER_QUESTION))
    void explainRefusal(what, result, !!wayOf(purpose).instead)
  retryResult(result)
}

/** Tells the user of a refusal, but not in the middle of a run. The result is deleted only if they say so. */
async function explainRefusal(what: string, result: Result, isKeptElsewhere: boolean) {
  await leisure()
  if (!isOurs(result)) return
  const isKept = await ask(
    isKeptElsewhere
      ? { title: '成绩没有计入', content: `${what}这次运动会存入运动历史记录。`, showCancel: false }
      : {
          title: '成绩没有保存',
          content: `${what}成绩还在手机里，以后会重新上传。`,
          confirmText: '保留成绩',
          cancelText: '删除成绩',
        },
  )
  if (isKept === false) forget(result)
}

/** Sends results again whose question was open when the app was closed, as nobody can answer it any more. */
async function goOnForsaken() {
  for (const result of storedResults().filter(one => isOurs(one) && !!one.asks && !keptByPage(one.time))) {
    // Another window may have its page open.
    const release = await holdRun({ id: result.time })
    if (release) retryResult(result)
    release?.()
  }
}

/** Lets a result be sent again: saved twice is better than lost. One that its event refused becomes a training. */
export function retryResult(result: Result) {
  if (result.asks === 'refused') {
    const { instead } = wayOf(result.purpose)
    if (instead) result.purpose = instead
    else delayRetry(result)
  }
  storeResult(Object.assign(result, { asks: undefined, failure: undefined }))
}

export function waitForSignIn(result: Result) {
  noteFailure(result, '登录后会自动保存成绩')
  // For an older result, nobody is called away from a run or the camera.
  if (openResults.has(result.time) || !isOccupied()) leadToSignIn()
}

// Also at the start, for results that were left when the app was closed.
watch(
  () => session.vuex_token,
  () => void sendResults(),
  { immediate: true },
)
