import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, restAfter, tryLater } from '@/platform/http'
import type { Ways } from '@/platform/pages'
import { os } from '@/platform/system'
import { addon } from '../api/addon'
import { inBackground, isExpected, reasonOf, Refusal, SignInNeeded } from '../failures'
import { leisure } from '../leisure'
import { take } from '../records'
import { signedIn } from '../session'
import { isWorthSending, sendRun } from './sending'
import { forgetRun, holdRun, isStored, keepRun, openTrack, storedRuns, type StoredRun } from './stored'

/** After so many seconds nobody goes on running. */
const STALE = 5400
const OVER = 2

/** Ends a run as far as it has got. Whoever began it is not asked again. */
export function endRun(run: StoredRun): StoredRun {
  const ended = { ...run, ended: run.ended ?? openTrack(run).fixes.length }
  keepRun(ended)
  return ended
}

/** Nobody takes these up again: they are sent as far as they got, unless another window still records one. */
export async function putAside(runs: StoredRun[]) {
  for (const run of runs) {
    const release = await holdRun(run)
    if (release) endRun(run)
    release?.()
  }
  await sendWaiting()
}

let sending: Promise<void> | undefined

/**
 * Sends the ended runs of whoever is signed in, also those that rest, and goes on as often as the network takes. Before
 * a sign-out, and before the phone's storage is cleared, `storedRuns` says whether any are left.
 */
export function sendEndedRuns() {
  resting.clear()
  return sendWaiting()
}
const sendWaiting = () => (sending ??= sendAll().finally(() => (sending = undefined)))

const waiting = () => storedRuns().filter(({ id, ended }) => ended !== undefined && resting.get(id)?.until !== Infinity)

async function sendAll() {
  const seen = new Set<number>()
  // While one is on its way, another may be ended.
  const next = () => waiting().find(({ id }) => !seen.has(id) && (resting.get(id)?.until ?? 0) <= Date.now())
  for (let run = next(); run; run = next()) {
    seen.add(run.id)
    const release = await holdRun(run)
    try {
      // Whoever had it may have sent it.
      if (!release || !isStored(run.id)) continue
      await sendRun(run)
      toast('线上赛成绩已上传')
    } catch (error) {
      hear(run, error)
    } finally {
      release?.()
    }
  }
  // Planned only now: a round that takes long would swallow the next try.
  if (waiting().length) tryLater(sendWaiting)
}

/** What the servers had no time for, by its run; what they won't have, until somebody asks for it. */
const resting = new Map<number, { tries: number; until: number }>()
/** After so many tries its runner hears why. */
const PATIENCE = 3

function hear(run: StoredRun, error: unknown) {
  const isPutOff = error instanceof HttpFailure
  // Only the network is missing, or an older session's answer came late.
  if (isPutOff ? error.words === undefined : error instanceof SignInNeeded && signedIn()) return
  const tries = (resting.get(run.id)?.tries ?? 0) + 1
  resting.set(run.id, { tries, until: isPutOff ? Date.now() + restAfter(tries) : Infinity })
  if (error instanceof Refusal) void tell(run, reasonOf(error), true)
  else if (isPutOff && tries >= PATIENCE) void tell(run, error.reason, false)
  else if (!isExpected(error)) throw error
}

const told = new Set<string>()

/** What the servers won't have is tried again, unless its runner gives it up. Nobody is told in the middle of a run. */
async function tell({ id, distance }: StoredRun, why: string, isRefused: boolean) {
  if (told.has(id + why)) return
  told.add(id + why)
  await leisure()
  if (!isStored(id)) return
  const isKept = await ask({
    content: `${why}\n${distance.toFixed(2)}公里的线上赛成绩还在手机里，以后会重新上传。`,
    confirmText: '知道了',
    cancelText: '删除成绩',
    showCancel: isRefused,
  })
  if (isKept !== false) return
  // Whoever sends it just now would keep it again.
  const release = await holdRun({ id }, 60_000)
  forgetRun({ id })
  release?.()
}

type Asking = Pick<Ways, 'isOnTop' | 'open'>

/** Hands on the run that the app was closed over, the latest of them, unless another window has it. */
async function withUnfinished<Answer>(act: (run: StoredRun) => Promise<Answer>) {
  const [run, ...older] = storedRuns().filter(({ ended }) => ended === undefined)
  void putAside(older)
  const release = run && (await holdRun(run))
  if (!release) return undefined
  return act(run).finally(release)
}

/** What the app does at its start about a run that it was closed over. Where another page was asked for, that comes first. */
export async function takeUpRun({ isOnTop, open }: Asking) {
  if (isOnTop())
    await withUnfinished(async run => {
      if (Date.now() / 1000 - run.lastTimestamp < STALE) await askAbout(run, open)
      else if (os() === 'android' || (await inBackground(() => isOver(run)))) endRun(run)
    })
  await sendWaiting()
}

/** Before another run begins, one that broke off is settled, at whatever age. Answers whether somebody goes on with it. */
export async function settleRun({ open }: Asking) {
  const goesOn = await withUnfinished(run => askAbout(run, open))
  void sendEndedRuns()
  return !!goesOn
}

/** Whoever doesn't go on has it sent as it was. Without an answer it is asked about again. */
async function askAbout(run: StoredRun, open: Ways['open']) {
  // What nobody could send is nothing to ask about.
  if (!isWorthSending(run, openTrack(run).fixes)) return forgetRun(run)
  const goesOn = await ask({
    content: `检测到你有意外退出的赛事,请问是否需要继续?\n已经跑了${run.distance.toFixed(2)}公里。`,
    confirmText: '继续比赛',
    cancelText: '上传成绩',
  })
  if (goesOn) takeUp(run, open)
  else if (goesOn === false) endRun(run)
  return goesOn
}

function takeUp(run: StoredRun, open: Ways['open']) {
  const page = (os() === 'ios' ? 'runIOS' : 'runAndroid') + (run.catetype === 1 ? 'Route' : '')
  open(`/pages/onlineMarathon/${page}`, { matchId: run.match_id }, { takenUp: run.id })
}

/** Nobody is let into an event that is over: a run that still waits to be taken up would be lost. */
async function isOver({ match_id }: StoredRun) {
  const { match_status } = take(await addon.signSuccess({ match_id }), { match_status: 0 })
  return Number(match_status) === OVER
}
