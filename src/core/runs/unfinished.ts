import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, retryPauseMs, tryLater } from '@/platform/http'
import type { PageNavigation } from '@/platform/pages'
import { os } from '@/platform/system'
import { addon } from '../api/addon'
import { inBackground, isExpected, reasonOf, Refusal, SignInNeeded } from '../api/failures'
import { whenUnoccupied } from '../session/when-unoccupied'
import { parseRecord } from '../api/records'
import { signedIn } from '../session/session'
import { isWorthSending, sendRun } from './send-run'
import { forgetRun, lockRun, isRunStored, storeRun, openTrack, storedRuns, type StoredRun } from './stored'

/** When the app starts, it only offers to continue a run if the interruption was less than this time ago. */
const RESUMABLE_S = 5400
const STATUS_OVER = 2

/** Ends a run at its last position, so that it is sent. The user is no longer asked whether to continue it. */
export function endRun(run: StoredRun): StoredRun {
  const ended = { ...run, ended: run.ended ?? openTrack(run).fixes.length }
  storeRun(ended)
  return ended
}

/** Ends and sends runs that nobody will continue. A run that another tab still records is left alone. */
export async function endAbandonedRuns(runs: StoredRun[]) {
  for (const run of runs) {
    const release = await lockRun(run)
    if (release) endRun(run)
    release?.()
  }
  await sendWaiting()
}

let sending: Promise<void> | undefined

/**
 * Sends the user's ended runs, also those whose next try isn't due yet or that the servers have refused. Runs that
 * don't arrive stay in `storedRuns`. Unless the servers refused them, they are sent again in the background.
 */
export function sendEndedRuns() {
  postponed.clear()
  return sendWaiting()
}
const sendWaiting = () => (sending ??= sendAll().finally(() => (sending = undefined)))

const waiting = () =>
  storedRuns().filter(({ id, ended }) => ended !== undefined && postponed.get(id)?.until !== Infinity)

async function sendAll() {
  const seen = new Set<number>()
  // Looked up each time, as another run may end while one is being sent.
  const next = () => waiting().find(({ id }) => !seen.has(id) && (postponed.get(id)?.until ?? 0) <= Date.now())
  for (let run = next(); run; run = next()) {
    seen.add(run.id)
    const release = await lockRun(run)
    try {
      // Another tab may have sent this run while we waited for its lock.
      if (!release || !isRunStored(run.id)) continue
      await sendRun(run)
      toast('线上赛成绩已上传')
    } catch (error) {
      handleFailure(run, error)
    } finally {
      release?.()
    }
  }
  // Planned only now: a retry that fires during this round would do nothing.
  if (waiting().length) tryLater(sendWaiting)
}

/**
 * By run id: number of failed tries, and when the next try is due (ms). A run that the servers refused isn't sent again
 * by itself.
 */
const postponed = new Map<number, { tries: number; until: number }>()
const TRIES_BEFORE_TELLING = 3

function handleFailure(run: StoredRun, error: unknown) {
  const isPutOff = error instanceof HttpFailure
  // Nothing is wrong with the run: the network is missing, or this is a late reply to an older session.
  if (isPutOff ? error.words === undefined : error instanceof SignInNeeded && signedIn()) return
  const tries = (postponed.get(run.id)?.tries ?? 0) + 1
  postponed.set(run.id, { tries, until: isPutOff ? Date.now() + retryPauseMs(tries) : Infinity })
  if (error instanceof Refusal) void explainFailure(run, reasonOf(error), true)
  else if (isPutOff && tries >= TRIES_BEFORE_TELLING) void explainFailure(run, error.reason, false)
  else if (!isExpected(error)) throw error
}

const toldFailures = new Set<string>()

/**
 * Tells the user why a run isn't uploaded yet, but not in the middle of another run. If the servers refused the run,
 * the user can delete it.
 */
async function explainFailure({ id, distance }: StoredRun, why: string, isRefused: boolean) {
  if (toldFailures.has(id + why)) return
  toldFailures.add(id + why)
  await whenUnoccupied()
  if (!isRunStored(id)) return
  const isKept = await ask({
    content: `${why}\n${distance.toFixed(2)}公里的线上赛成绩还在手机里，以后会重新上传。`,
    confirmText: '知道了',
    cancelText: '删除成绩',
    showCancel: isRefused,
  })
  if (isKept !== false) return
  // Waits for the lock, as another tab that is sending this run would store it again.
  const release = await lockRun({ id }, 60_000)
  forgetRun({ id })
  release?.()
}

type Asking = Pick<PageNavigation, 'isOnTop' | 'open'>

/** Acts on the latest run that was not ended when the app closed, unless another tab has it. Sends any older ones. */
async function withUnfinished<Answer>(act: (run: StoredRun) => Promise<Answer>) {
  const [run, ...older] = storedRuns().filter(({ ended }) => ended === undefined)
  void endAbandonedRuns(older)
  const release = run && (await lockRun(run))
  if (!release) return undefined
  return act(run).finally(release)
}

/**
 * Called when the app starts: offers to continue a run that was not ended, unless the app was opened at a page
 * other than the home page.
 */
export async function offerToResumeRun({ isOnTop, open }: Asking) {
  if (isOnTop())
    await withUnfinished(async run => {
      if (Date.now() / 1000 - run.lastTimestamp < RESUMABLE_S) await askAbout(run, open)
      else if (os() === 'android' || (await inBackground(() => isOver(run)))) endRun(run)
    })
  await sendWaiting()
}

/**
 * Called before a new run begins: asks whether to continue one that was not ended, however old. Returns whether the
 * user continues it.
 */
export async function askToContinueRun({ open }: Asking) {
  const goesOn = await withUnfinished(run => askAbout(run, open))
  void sendEndedRuns()
  return !!goesOn
}

/**
 * Asks whether to continue a run. If the user says no, the run is sent as it is. Without an answer, the user is asked
 * again later.
 */
async function askAbout(run: StoredRun, open: PageNavigation['open']) {
  // A run that is too short to be sent is not worth a question.
  if (!isWorthSending(run, openTrack(run).fixes)) return forgetRun(run)
  const goesOn = await ask({
    content: `检测到你有意外退出的赛事,请问是否需要继续?\n已经跑了${run.distance.toFixed(2)}公里。`,
    confirmText: '继续比赛',
    cancelText: '上传成绩',
  })
  if (goesOn) resumeRun(run, open)
  else if (goesOn === false) endRun(run)
  return goesOn
}

function resumeRun(run: StoredRun, open: PageNavigation['open']) {
  const page = (os() === 'ios' ? 'runIOS' : 'runAndroid') + (run.catetype === 1 ? 'Route' : '')
  open(`/pages/onlineMarathon/${page}`, { matchId: run.match_id }, { takenUp: run.id })
}

/** Whether the event is over. Nobody can open its run page then, so a run that waits to be continued would be lost. */
async function isOver({ match_id }: StoredRun) {
  const { match_status } = parseRecord(await addon.signSuccess({ match_id }), { match_status: 0 })
  return Number(match_status) === STATUS_OVER
}
