import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, retryPauseMs, tryLater } from '@/platform/http'
import { withLock } from '@/platform/locks'
import { pageStack, savePages } from '@/platform/pages'
import { watchStorage, writeStorage } from '@/platform/storage'
import { formatDate } from '../values/dates'
import { isOccupied, leadToSignIn } from '../session/auth-guard'
import { isExpected, Refusal, SignInNeeded } from '../api/failures'
import { whenUnoccupied } from '../session/when-unoccupied'
import { lookUpWithRetries } from '../api/look-up'
import { isRecord, parseRecord, readStorageAs } from '../api/records'
import { session, signedIn } from '../session/session'
import { isMeasuredNow } from '../runs/measuring'
import { isWorkoutRecording } from '../runs/recording-lock'
import { forgetWorkout, lockRun } from '../runs/stored'
import type { ServerFigures, SaveReply, ResultTexts } from './sender'
import { hasVideoToUpload, uploadResultVideo, senderOf, type Purpose } from './senders'

/**
 * The result of a training in front of the camera, or of a workout that isn't a `StoredRun`. The phone stores it until
 * the servers have saved it, and sends it so that it counts only once. Meanwhile, `stateOf` tells how far it has come.
 */
export interface Result {
  /** When the training in front of the camera was done or, for a workout such as a walk, when it began (ms). */
  readonly time: number
  /** The user who achieved the result. A guest's result has no owner, and goes to the user who signs in next. */
  readonly owner?: number
  purpose: Purpose
  told: ResultTexts
  /**
   * What the servers had counted for the user before the result was sent. Set until they reply: if the reply gets lost,
   * this tells whether the result has arrived.
   */
  mark?: string
  /** Number of failed tries, not counting those without a network. */
  tries?: number
  /** The result isn't sent again before this time (ms since 1970). Those with an earlier time are sent first. */
  rests?: number
  /** Set if the user has to decide: the servers refused the result, or it is unknown whether they have it. */
  asks?: 'refused' | 'unsure'
  /** Why the result isn't saved yet, as a message for the user. */
  failure?: string
  /** Set once the servers have the result. The phone then no longer stores it. */
  saved?: SaveReply
  /** Data that the servers sent with a refusal. */
  refused?: SaveReply
}

/**
 * The state of a stored result:
 * - `waiting`: it can be sent now.
 * - `resting`: it can be sent later, as its last tries have failed.
 * - `unanswered`: it was sent, and no reply has come. The app has to find out whether it has arrived.
 * - `unsure`: it was sent, and the app can't find out whether it has arrived.
 * - `refused`: the servers refused it.
 *
 * If it is `unsure` or `refused`, its page lets the user decide whether to send it again. Without an open page, the app
 * sends it again by itself.
 */
function stateOf({ mark, asks, rests = 0 }: Result) {
  if (asks) return asks
  if (mark !== undefined) return 'unanswered'
  const pause = rests - Date.now()
  return pause > 0 && pause < LONGEST_PAUSE_MS ? 'resting' : 'waiting'
}

export const RESULTS_KEY = 'results'
export const SAVED_EVENT = 'resultSaved'
/** No result rests for longer. If it seems so, the phone's clock was set back. */
const LONGEST_PAUSE_MS = 3600_000
/** After how many refusals the user is asked again whether to keep the result. */
const TRIES_PER_QUESTION = 10
const CHECKING = '没有收到回复。如果成绩没有保存，会自动保存'
const UNSURE = '网络断了，不确定成绩有没有保存'
const LATER = '成绩还没有保存，有网络时会自动保存'
const TODAY = '。今天之内保存成功，才计入今天的成绩'

/** Read from the storage each time, as other tabs of the browser add and send results, too. */
export const storedResults = () =>
  readStorageAs<Result[]>(RESULTS_KEY, [{ told: {} }]).filter(({ purpose }) => !!senderOf(purpose))
const isOther =
  ({ time }: Result) =>
  (result: Result) =>
    result.time !== time
export const storeResult = (result: Result) =>
  writeStorage(
    RESULTS_KEY,
    [...storedResults().filter(isOther(result)), result].sort((a, b) => a.time - b.time),
  )
/** Removes a result that waits to be sent. Its workout stays stored, so that the user can continue the workout. */
export function removeResult(result: Result) {
  const others = storedResults().filter(isOther(result))
  writeStorage(RESULTS_KEY, others.length ? others : undefined)
}
function forget(result: Result) {
  removeResult(result)
  forgetWorkout(result.time)
}

/** By `time`: results whose pages are open. These pages show whether the result was saved. */
export const shownResults = new Map<number, Result>()

/** If another tab has sent an open result, the page in this tab must say so, and not offer to send it again. */
watchStorage(RESULTS_KEY, () => {
  for (const result of shownResults.values())
    if (!current(result.time) && !result.saved) {
      markSaved(result)
      events.emit(SAVED_EVENT)
    }
})

/** What a page remembers of its result when the app is reloaded. */
export interface ResultDraft {
  time: number
  isSent: boolean
  saved?: SaveReply
  told?: ResultTexts
}

/** Finds what a page remembers of its result, even if the page isn't drawn yet after a reload. */
const keptByPage = (time: number) =>
  pageStack.value
    .flatMap(({ kept }) => Object.values(kept) as (Partial<ResultDraft> | undefined)[])
    .find(kept => kept?.isSent && kept.time === time)

function markSaved(sent: Result, saved: SaveReply = {}) {
  // If the page of the result was opened meanwhile, that page's own copy of the result is changed.
  const result = shownResults.get(sent.time) ?? sent
  Object.assign(result, { saved, failure: undefined, asks: undefined })
  Object.assign(keptByPage(result.time) ?? {}, { saved, told: result.told })
  savePages()
}

function noteFailure(result: Result, words: string) {
  if (result.failure !== words && !shownResults.has(result.time)) toast(words)
  result.failure = words
  storeResult(result)
}

let sending: Promise<void> | undefined

/** Sends all waiting results. Only one tab at a time does so, or a result would count twice. */
export const sendResults = () => (sending ??= withLock(RESULTS_KEY, sendAll))

const isOurs = ({ owner }: Result) => owner === undefined || owner === session.vuex_user.id

/** Whether any of the user's results still have to reach the servers. */
export const hasUnsentResults = () => storedResults().some(isOurs)

/** The stored result. If its page is open, the page's copy is updated: another tab may have changed the result. */
function current(time: number) {
  const kept = storedResults().find(result => result.time === time)
  const shown = shownResults.get(time)
  const cleared = { mark: undefined, asks: undefined, failure: undefined, tries: undefined, rests: undefined }
  return kept && shown ? Object.assign(shown, cleared, kept) : kept
}

/** Tries each result once, so that one that fails doesn't hold up the others. */
async function sendAll() {
  try {
    await goOnForsaken()
    if (signedIn()) for (const result of dueResults().filter(hasVideoToUpload)) void uploadMissingVideo(result)
    const sent = new Set<number>()
    for (let result = nextResult(sent); result && signedIn(); result = nextResult(sent)) {
      // An unanswered result isn't sent yet. If it hasn't arrived, its turn to be sent comes later in this loop.
      if (stateOf(result) !== 'unanswered') sent.add(result.time)
      if (!(await tryResult(result))) break
    }
    if (signedIn() && storedResults().some(result => isOurs(result) && !result.asks)) tryLater(sendResults)
  } finally {
    // Reset before the lock is released: for a result that is stored from now on, `sendAll` has to run again.
    sending = undefined
  }
}

const dueResults = () =>
  storedResults().filter(result => isOurs(result) && ['waiting', 'unanswered'].includes(stateOf(result)))

/**
 * Returns the result to try next, leaving out those in `sent`. First comes an unanswered one: what the servers have
 * counted for the user shows whether it has arrived, and any other result would change that count. Next comes the run
 * that the servers are measuring now.
 */
function nextResult(sent: Set<number>) {
  const urgencyOf = (result: Result) =>
    stateOf(result) === 'unanswered' ? 2 : Number(isMeasuredNow(Number(result.told.began)))
  const [first] = dueResults()
    .filter(result => !sent.has(result.time) && !hasVideoToUpload(result))
    .sort((a, b) => urgencyOf(b) - urgencyOf(a) || (a.rests ?? 0) - (b.rests ?? 0))
  return first && current(first.time)
}

/**
 * Sends a result or, if it is unanswered, finds out whether it has arrived. Returns whether other results can be tried
 * now: not if this one is still unanswered.
 */
async function tryResult(result: Result) {
  try {
    if (stateOf(result) === 'unanswered') await checkArrival(result)
    else if (await isItsTurn(result)) finish(result, await send(result))
    return true
  } catch (error) {
    // Another user has signed in meanwhile. The result waits for its owner, and its failure is not shown.
    if (!isOurs(result)) return true
    handleFailure(result, error)
    return stateOf(result) !== 'unanswered'
  }
}

const uploadingVideos = new Set<number>()

/** Uploads the video of a result. Other results don't wait for it. */
async function uploadMissingVideo({ time }: Result) {
  if (uploadingVideos.has(time)) return
  uploadingVideos.add(time)
  await withLock(`${RESULTS_KEY} ${time}`, async () => {
    const result = current(time)
    // Another tab may have uploaded the video while we waited for the lock.
    if (!result || !hasVideoToUpload(result)) return
    try {
      const pathfullurl = await uploadResultVideo(result.told)
      // Set only now, as `told` may have been replaced during the upload.
      result.told.pathfullurl = pathfullurl
      storeResult(result)
    } catch (error) {
      // If the phone is online, this counts as a failed try: the video may be too large for the servers.
      handleFailure(result, error, navigator.onLine)
    }
  })
  uploadingVideos.delete(time)
  const result = current(time)
  if (result && !hasVideoToUpload(result)) void sendResults()
}

const isItsTurn = async ({ purpose, time }: Result) =>
  !senderOf(purpose).isMeasured || shownResults.has(time) || !(await isWorkoutRecording())

/**
 * Returns the user's figures on the servers, such as the calories burnt so far, as JSON; undefined if they can't be
 * found out.
 */
async function figuresFor(result: Result) {
  const { purpose, told } = result
  const seen = await lookUpWithRetries(() => senderOf(purpose).mark(told))
  // If another user has signed in meanwhile, the reply is about them, and the result would be sent in their name.
  if (!isOurs(result)) throw new SignInNeeded()
  return seen && JSON.stringify(seen.found ?? null)
}

/** Returns the saved record if the result has arrived, judged by what the servers have counted; otherwise undefined. */
function savedIn(now: string | undefined, { purpose, told, mark = '{}' }: Result): SaveReply | undefined {
  if (now === undefined || now === mark) return undefined
  const { isSeen } = senderOf(purpose)
  const [before, figures] = [mark, now].map(text => JSON.parse(text) as ServerFigures | null)
  if (isSeen && !isSeen(before ?? {}, figures, told)) return undefined
  // Several records may look like this result. Its own record is the new one.
  return { id: figures?.ids?.find(id => before?.ids?.includes(id) === false) }
}

/** Finds out whether an unanswered result has arrived. If not, it waits to be sent again. */
async function checkArrival(result: Result) {
  const now = await figuresFor(result)
  const saved = savedIn(now, result)
  if (saved) return finish(result, saved)
  result.mark = undefined
  if (now === undefined) {
    result.asks = 'unsure'
    throw new HttpFailure('request:fail 网络请求错误！', '')
  }
  // Unless it rests anyway, it goes behind the others: if its requests always time out, it would hold them up for good.
  if (stateOf(result) === 'waiting') result.rests = Date.now()
  storeResult(result)
}

/** Sends a result and returns what was saved, or false if the result is not to be saved. */
async function send(result: Result) {
  const { prepare, save } = senderOf(result.purpose)
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  // A guest's result belongs to this user from now on.
  if (result.owner === undefined) storeResult(Object.assign(result, { owner: session.vuex_user.id }))
  const checkTurn = async () => {
    if (!isOurs(result) || !(await isItsTurn(result))) throw new HttpFailure('request:fail')
  }
  const told = prepare ? await prepare(result.told, checkTurn) : result.told
  if (!told) return false
  // Stored at once, as the stored result may overwrite the open page's copy at any time.
  storeResult(Object.assign(result, { told }))
  result.mark = await figuresFor(result)
  if (result.mark === undefined) result.asks = 'unsure'
  // If the app closes during the request, its next start knows that the result may have arrived.
  storeResult(result)
  try {
    return await save(result.told)
  } catch (error) {
    // With any other error, the servers have replied: they don't have the result.
    if (!(error instanceof HttpFailure)) Object.assign(result, { asks: undefined, mark: undefined })
    // Perhaps only the reply got lost. If the servers don't have the result yet, it may still arrive, so it keeps its
    // `mark`.
    const saved = stateOf(result) === 'unanswered' && savedIn(await figuresFor(result), result)
    if (saved) return saved
    throw error
  }
}

function finish(result: Result, saved?: SaveReply | null | false) {
  const { words = '保存成功' } = senderOf(result.purpose)
  if (saved !== false) toast(words || (result.failure ? '保存成功' : ''))
  markSaved(result, saved || {})
  forget(result)
  events.emit(SAVED_EVENT)
}

/** Handles a failed try. With `isItsFault`, the result itself may be the reason, so each further try waits longer. */
function handleFailure(
  result: Result,
  error: unknown,
  isItsFault = !(error instanceof HttpFailure && error.words === undefined),
) {
  if (error instanceof SignInNeeded) postponeUntilSignIn(result)
  else if (error instanceof Refusal) refuse(result, error)
  else putOff(result, error, isItsFault)
}

function putOff(result: Result, error: unknown, isItsFault: boolean) {
  if (!isExpected(error)) reportError(error)
  if (isItsFault) delayRetry(result)
  const state = stateOf(result)
  const later = senderOf(result.purpose).isOfToday?.(result.told) ? LATER + TODAY : LATER
  noteFailure(result, state === 'unsure' ? UNSURE : state === 'unanswered' ? CHECKING : later)
  if (state === 'unsure' && !shownResults.has(result.time)) retryResult(result)
}

function delayRetry(result: Result) {
  result.tries = (result.tries ?? 0) + 1
  result.rests = Date.now() + retryPauseMs(result.tries)
}

function refuse(result: Result, { data, message }: Refusal) {
  if (isRecord(data)) result.refused = parseRecord<SaveReply>(data, {})
  result.asks = 'refused'
  if (shownResults.has(result.time))
    return noteFailure(result, ['发生错误，保存失败', message].filter(Boolean).join('：'))
  const { told, purpose, time, tries = 0 } = result
  const what = `${formatDate(time, 'MM月dd日 hh:mm')} ${told.name ?? '运动'}：${message || '没有成功'}。`
  if (senderOf(purpose).instead || !(tries % TRIES_PER_QUESTION))
    void explainRefusal(what, result, !!senderOf(purpose).instead)
  retryResult(result)
}

/**
 * Tells the user that the servers refused a result, but not in the middle of a run. The result is only deleted if the
 * user says so.
 */
async function explainRefusal(what: string, result: Result, isKeptElsewhere: boolean) {
  await whenUnoccupied()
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

/**
 * Lets results be sent again if the app was closed before the user decided what to do with them: no page asks the user
 * any more.
 */
async function goOnForsaken() {
  for (const result of storedResults().filter(one => isOurs(one) && !!one.asks && !keptByPage(one.time))) {
    // If the page of the result is open in another window, the decision is left to that page.
    const release = await lockRun({ id: result.time })
    if (release) retryResult(result)
    release?.()
  }
}

/**
 * Lets a result be sent again: saved twice is better than lost. A result that its event refused is then sent as a
 * training.
 */
export function retryResult(result: Result) {
  if (result.asks === 'refused') {
    const { instead } = senderOf(result.purpose)
    if (instead) result.purpose = instead
    else delayRetry(result)
  }
  storeResult(Object.assign(result, { asks: undefined, failure: undefined }))
}

export function postponeUntilSignIn(result: Result) {
  noteFailure(result, '登录后会自动保存成绩')
  // An older result is no reason to call the user away from a workout or a race.
  if (shownResults.has(result.time) || !isOccupied()) leadToSignIn()
}

// Sends waiting results after each sign-in, and at the start of the app.
watch(
  () => session.vuex_token,
  () => void sendResults(),
  { immediate: true },
)
