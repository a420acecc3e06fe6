import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, tryLater } from '@/platform/http'
import type { Ways } from '@/platform/pages'
import { os } from '@/platform/system'
import { addon } from '../api/addon'
import { inBackground, isExpected, reasonOf, Refusal } from '../failures'
import { take } from '../records'
import { isWorthSending, sendRun } from './sending'
import { forgetRun, holdRun, keepRun, openTrack, storedRuns, type StoredRun } from './stored'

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
  await sendEndedRuns()
}

let sending: Promise<Refused[]> | undefined
type Refused = [run: StoredRun, refusal: Refusal]

/**
 * Sends the ended runs of whoever is signed in, now and as often as the network takes, and answers those that were
 * refused. Before a sign-out, and before the phone's storage is cleared, `storedRuns` says whether any are left.
 */
export const sendEndedRuns = () => (sending ??= sendAll().finally(() => (sending = undefined)))

async function sendAll() {
  const refused: Refused[] = []
  const seen = new Set<number>()
  // While one is on its way, another may be ended.
  const next = () => storedRuns().find(({ id, ended }) => ended !== undefined && !seen.has(id))
  for (let run = next(); run; run = next()) {
    seen.add(run.id)
    const release = await holdRun(run)
    if (!release) continue
    try {
      await sendRun(run)
      toast('线上赛成绩已上传')
    } catch (error) {
      if (error instanceof HttpFailure) tryLater(sendEndedRuns)
      else if (error instanceof Refusal) refused.push([run, error])
      else if (!isExpected(error)) throw error
    } finally {
      release()
    }
  }
  return refused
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
  for (const [refused, refusal] of await sendEndedRuns()) if (isOnTop()) await askToKeep(refused, refusal)
}

/**
 * Before another run begins: whoever does not go on with the one that broke off, at whatever age, has it sent as it was.
 * Answers whether somebody goes on.
 */
export async function settleRun({ open }: Asking) {
  const goesOn = await withUnfinished(async run => {
    if (!isWorthSending(run, openTrack(run).fixes)) return forgetRun(run)
    const isWanted = await ask({
      content: `上次的比赛还没有结束，已经跑了${run.distance.toFixed(2)}公里，要继续吗？\n否则会按当时的成绩上传。`,
      confirmText: '继续比赛',
      cancelText: '不继续',
    })
    if (isWanted) takeUp(run, open)
    else if (isWanted === false) endRun(run)
    return isWanted
  })
  void sendEndedRuns()
  return !!goesOn
}

function takeUp(run: StoredRun, open: Ways['open']) {
  const page = (os() === 'ios' ? 'runIOS' : 'runAndroid') + (run.catetype === 1 ? 'Route' : '')
  open(`/pages/onlineMarathon/${page}`, { matchId: run.match_id }, { takenUp: run.id })
}

async function askAbout(run: StoredRun, open: Ways['open']) {
  const goesOn = await ask({ content: '检测到你有意外退出的赛事,请问是否需要继续?' })
  if (goesOn) takeUp(run, open)
  // Without an answer it waits for the next start.
  else if (goesOn === false && (run.distance < 0.01 || (await askForGood(`已经跑完的${run.distance.toFixed(2)}公里`))))
    forgetRun(run)
}

/** Whoever does not go on may still want what they have done. */
const askForGood = (what: string) =>
  ask({ content: `${what}也不要了吗？`, confirmText: '不要了', cancelText: '先留着', danger: true, stays: true })

/** What the servers won't have is tried again at the next start, unless its runner gives it up. */
async function askToKeep(run: StoredRun, refusal: Refusal) {
  const isKept = await ask({
    content: `${reasonOf(refusal)}\n${run.distance.toFixed(2)}公里的线上赛还在手机里，下次打开时再上传。`,
    confirmText: '知道了',
    cancelText: '不要了',
  })
  if (isKept === false) forgetRun(run)
}

/** Nobody is let into an event that is over: a run that still waits to be taken up would be lost. */
async function isOver({ match_id }: StoredRun) {
  const { match_status } = take(await addon.signSuccess({ match_id }), { match_status: 0 })
  return Number(match_status) === OVER
}
