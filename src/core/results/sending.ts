import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { HttpFailure, restAfter, tryLater } from '@/platform/http'
import { alone } from '@/platform/locks'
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
import type { Figures, Saved, Told } from './way'
import { lacksFilm, sendFilm, wayOf, type Purpose } from './ways'

/**
 * What somebody has done, on its way to the servers: a training before the camera, or a workout outside of events. It
 * outlives its page, a lost network and the app, and arrives once.
 *
 * Its fields say how it stands: with a `mark` it was sent, and no reply has come; with `asks` it waits for its owner; once
 * it is `saved` it is stored no more. With none of them it waits to be sent, from the moment `rests` on.
 */
export interface Result {
  /** When it was done, or when the workout began, in ms. */
  readonly time: number
  /** A guest's belongs to whoever signs in next. */
  readonly owner?: number
  purpose: Purpose
  told: Told
  /** It may have arrived: the user's figures at the servers before it was sent. */
  mark?: string
  /** How often it was put off. What fails again and again lets the others go first. */
  tries?: number
  /** When the next try makes sense, in ms. */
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
/** After so many more refusals its owner is asked again whether to keep it. */
const NOES = 10
const CHECKING = '没有收到回复。如果成绩没有保存，会自动保存'
const UNSURE = '网络断了，不确定成绩有没有保存'
const LATER = '成绩还没有保存，有网络时会自动保存'
const TODAY = '。今天之内保存成功，才计入今天的成绩'

/** The storage is the one truth: other tabs of the browser take and send results, too. */
export const stored = () => readKept<Result[]>(RESULTS, [{ told: {} }]).filter(({ purpose }) => !!wayOf(purpose))
const isOther =
  ({ time }: Result) =>
  (result: Result) =>
    result.time !== time
export const keep = (result: Result) =>
  writeStorage(
    RESULTS,
    [...stored().filter(isOther(result)), result].sort((a, b) => a.time - b.time),
  )
/** Removes a result that waits. The workout that it came from stays, and can go on. */
export function takeBack(result: Result) {
  const others = stored().filter(isOther(result))
  writeStorage(RESULTS, others.length ? others : undefined)
}
function forget(result: Result) {
  takeBack(result)
  forgetWorkout(result.time)
}

/** The results whose pages are open, by their times: these pages say how it goes. */
export const openResults = new Map<number, Result>()

/** Another tab may have sent one meanwhile, or tried to: whoever looks at it here must not send it once more. */
watchStorage(RESULTS, () => {
  for (const result of openResults.values())
    if (!current(result.time) && !result.saved) {
      arrive(result)
      events.emit(SAVED)
    }
})

/** What a page keeps of the result that it ends in. */
export interface KeptResult {
  time: number
  isSent: boolean
  saved?: Saved
  told?: Told
}

/** After a reload a result goes on by itself, and may be faster than its page is drawn. */
const keptByPage = (time: number) =>
  pageStack.value
    .flatMap(({ kept }) => Object.values(kept) as (Partial<KeptResult> | undefined)[])
    .find(kept => kept?.isSent && kept.time === time)

function arrive(sent: Result, saved: Saved = {}) {
  // Its page may have opened meanwhile, and follows what it has read itself.
  const result = openResults.get(sent.time) ?? sent
  Object.assign(result, { saved, failure: undefined, asks: undefined })
  Object.assign(keptByPage(result.time) ?? {}, { saved, told: result.told })
  savePages()
}

function fail(result: Result, words: string) {
  if (result.failure !== words && !openResults.has(result.time)) toast(words)
  result.failure = words
  keep(result)
}

let sending: Promise<void> | undefined

/** Sends what waits, in the order in which it was done. Two tabs at once would count a result twice. */
export const sendResults = () => (sending ??= alone(RESULTS, sendAll))

const isOurs = ({ owner }: Result) => owner === undefined || owner === session.vuex_user.id

/** Whether the user has any that wait. */
export const hasResults = () => stored().some(isOurs)

/** The result as it waits, and as its page shows it, where that is open: another window may have gone on with it. */
function current(time: number) {
  const kept = stored().find(result => result.time === time)
  const shown = openResults.get(time)
  const cleared = { mark: undefined, asks: undefined, failure: undefined, tries: undefined, rests: undefined }
  return kept && shown ? Object.assign(shown, cleared, kept) : kept
}

/** Each goes once a round, so that one that fails holds up no other. */
async function sendAll() {
  try {
    await goOnForsaken()
    const tried = new Set<number>()
    const waiting = () => stored().filter(result => isOurs(result) && !result.asks && !isResting(result))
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
        // It waits for its owner, and is no news for the next one.
        if (!isOurs(result)) continue
        hear(result, error)
        // It may have been an older session's answer.
        if (error instanceof SignInNeeded || isPending(result)) break
      }
    }
    if (signedIn() && stored().some(result => isOurs(result) && !result.asks)) tryLater(sendResults)
  } finally {
    // At once: whatever is kept from now on begins another round.
    sending = undefined
  }
}

const films = new Set<number>()

/** A film takes its time, and nothing but its own result waits for it. */
async function bringFilm({ time }: Result) {
  if (films.has(time)) return
  films.add(time)
  await alone(`${RESULTS} ${time}`, async () => {
    const result = current(time)
    // Another tab may have brought it meanwhile.
    if (!result || !lacksFilm(result)) return
    try {
      const pathfullurl = await sendFilm(result.told)
      // Only now: while it went up, what is told may have been read anew.
      result.told.pathfullurl = pathfullurl
      keep(result)
    } catch (error) {
      // The film may be larger than the servers take.
      hear(result, error, navigator.onLine)
    }
  })
  films.delete(time)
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

/** The user's figures at the servers, as a text; nothing where these can't tell. */
async function figuresFor(result: Result) {
  const { purpose, told } = result
  const seen = await lookUpWell(() => wayOf(purpose).mark(told))
  // Somebody else may use the app by now: those are their figures, and what follows would be sent in their name.
  if (!isOurs(result)) throw new SignInNeeded()
  return seen && JSON.stringify(seen.found ?? null)
}

/** What the figures tell of a result that may have arrived. */
function savedIn(now: string | undefined, { purpose, told, mark = '{}' }: Result): Saved | undefined {
  if (now === undefined || now === mark) return undefined
  const { isSeen } = wayOf(purpose)
  const [before, figures] = [mark, now].map(text => JSON.parse(text) as Figures | null)
  if (isSeen && !isSeen(before ?? {}, figures, told)) return undefined
  // The others that look alike were there before.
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
  keep(result)
  return undefined
}

/** Answers false for what is not to be saved. */
async function send(result: Result) {
  const { prepare, save } = wayOf(result.purpose)
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  // What a guest has done belongs to one person from here on.
  if (result.owner === undefined) keep(Object.assign(result, { owner: session.vuex_user.id }))
  const checkTurn = async () => {
    if (!isOurs(result) || !(await isItsTurn(result))) throw new HttpFailure('request:fail')
  }
  const told = prepare ? await prepare(result.told, checkTurn) : result.told
  if (!told) return false
  // Stored at once: an open result may be read anew at any time.
  keep(Object.assign(result, { told }))
  result.mark = await figuresFor(result)
  if (!isPending(result)) result.asks = 'unsure'
  // Should the app end now, the next start knows.
  keep(result)
  try {
    return await save(result.told)
  } catch (error) {
    if (!(error instanceof HttpFailure)) Object.assign(result, { asks: undefined, mark: undefined })
    // The reply may be all that got lost. Whatever has not arrived by now may still do so.
    const saved = isPending(result) && savedIn(await figuresFor(result), result)
    if (saved) return saved
    throw error
  }
}

function finish(result: Result, saved?: Saved | null | false) {
  const { words = '保存成功' } = wayOf(result.purpose)
  if (saved !== false) toast(words || (result.failure ? '保存成功' : ''))
  arrive(result, saved || {})
  forget(result)
  events.emit(SAVED)
}

/** `isItsFault`: another try may fail in the same way. */
function hear(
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
  if (isItsFault) rest(result)
  const isOfToday = wayOf(result.purpose).isOfToday?.(result.told)
  fail(result, result.asks ? UNSURE : isPending(result) ? CHECKING : isOfToday ? LATER + TODAY : LATER)
  if (result.asks && !openResults.has(result.time)) goOn(result)
}

function rest(result: Result) {
  result.tries = (result.tries ?? 0) + 1
  result.rests = Date.now() + restAfter(result.tries)
}

function refuse(result: Result, { data, message }: Refusal) {
  if (isRecord(data)) result.refused = take<Saved>(data, {})
  result.asks = 'refused'
  if (openResults.has(result.time)) return fail(result, ['发生错误，保存失败', message].filter(Boolean).join('：'))
  const { told, purpose, time, tries = 0 } = result
  const what = `${formatDate(time, 'MM月dd日 hh:mm')} ${told.name ?? '运动'}：${message || '没有成功'}。`
  if (wayOf(purpose).instead || !(tries % NOES)) void tell(what, result, !!wayOf(purpose).instead)
  goOn(result)
}

/** Nobody loses what they have done without a word of their own, nor is told in the middle of a run. */
async function tell(what: string, result: Result, isKeptElsewhere: boolean) {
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

/** Lets results go on whose question was open when the app was closed: nobody answers it any more. */
async function goOnForsaken() {
  for (const result of stored().filter(one => isOurs(one) && !!one.asks && !keptByPage(one.time))) {
    // Another window may have its page open.
    const release = await holdRun({ id: result.time })
    if (release) goOn(result)
    release?.()
  }
}

/** Lets a result go again: better there twice than not at all. What its event has refused goes as a training. */
export function goOn(result: Result) {
  if (result.asks === 'refused') {
    const { instead } = wayOf(result.purpose)
    if (instead) result.purpose = instead
    else rest(result)
  }
  keep(Object.assign(result, { asks: undefined, failure: undefined }))
}

export function waitForSignIn(result: Result) {
  fail(result, '登录后会自动保存成绩')
  // An older one can wait until nobody is called away from a run or the camera.
  if (openResults.has(result.time) || !isOccupied()) leadToSignIn()
}

// Also what an earlier start of the app has left.
watch(
  () => session.vuex_token,
  () => void sendResults(),
  { immediate: true },
)
