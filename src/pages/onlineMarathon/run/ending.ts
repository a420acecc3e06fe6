import { toRaw, type ComputedRef } from 'vue'
import { reasonOf, Refusal } from '@/core/api/failures'
import { isWorthSending, sendRun } from '@/core/runs/send-run'
import { forgetRun, storeRun, type lockRun, type StoredRun } from '@/core/runs/stored'
import { endRun, sendEndedRuns } from '@/core/runs/unfinished'
import { ask, busy, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReady, preload, usePage } from '@/platform/pages'
import { oneAtATime } from '@/ui/actions/guards'
import { TOLERANCE_DEGREES, simplify } from '@/ui/runs/track'
import { passStandardMet } from './check-points'
import { figuresOf, type RunKind } from './kinds'
import type { Recorder } from './recorder'
import type { useRunnerEntry } from './runner-entry'

const QUIT_QUESTION = '你正在参加实时线上赛，结束运动将视为退出比赛。退出比赛将无法获得电子奖章，你确定要退出比赛吗？'
const QUIT_FOR_NOW_QUESTION = '你正在参加实时线上赛，还未达到赛事里程，是否结束此次运动？'

/**
 * Along a route, this share of the distance is enough to finish, as positions aren't more exact. Without a route, the
 * whole distance is needed: the app warns runners who end too early, and they can run the rest anywhere.
 */
const FINISH_SHARE = 0.995

const RESULT_PAGE = '/pages/onlineMarathon/finishMap'

export interface Ending {
  /**
   * The run as it was when the user ended it, as its time must not grow during the upload. Undefined again if the
   * servers refuse the run, or if the user continues it.
   */
  ended?: StoredRun
}

interface Ended {
  state: Ending
  kind: RunKind
  run: StoredRun
  recorder: Recorder
  entry: ReturnType<typeof useRunnerEntry>
  /** Kilometres that count for the event. */
  whole: ComputedRef<number>
  coefficients: { kll_modulus: number }
  held: ReturnType<typeof lockRun>
  /** Stops recording, so that a run that is over isn't stored again. */
  rest(): void
  /** Continues to record, as the run isn't over after all. */
  goOn(): void
}

/** Ends the run of the calling page, sends it and shows its result. */
export function useRunEnding({ state, kind, run, recorder, entry, whole, coefficients, held, rest, goOn }: Ended) {
  const { replace, back } = usePage()
  const { alldistance, isCumulative, route, standard } = entry

  // Load the result's page now, as the run may end offline.
  onReady(() => void preload(RESULT_PAGE))

  const close = () => (state.ended ??= endRun({ ...toRaw(run), isExtra: entry.hasFinished.value && !run.saved }))

  const isComplete = () =>
    !!entry.data.value &&
    whole.value >= alldistance.value * (kind.isRoute ? FINISH_SHARE : 1) &&
    (!kind.isRoute || passStandardMet(run.ncount, route.value.length, standard.value))

  const mayEnd = () => {
    const content = isCumulative.value && !kind.isRoute ? QUIT_FOR_NOW_QUESTION : QUIT_QUESTION
    return (
      !!state.ended ||
      entry.hasFinished.value ||
      isComplete() ||
      ask({ content, confirmText: '确认', cancelText: '暂不' })
    )
  }

  async function send(): Promise<void> {
    if (!state.ended && !isWorthSending(run, recorder.fixes)) {
      rest()
      forgetRun(run)
      return back()
    }
    const sent = close()
    const done = busy('正在上传成绩')
    try {
      return showResult(sent, await sendRun(sent))
    } catch (error) {
      done()
      if (error instanceof Refusal) return hearNo(sent, error)
      if (error instanceof HttpFailure) return sendLater(sent)
      throw error
    } finally {
      done()
    }
  }

  async function hearNo(refused: StoredRun, refusal: Refusal) {
    if (refused.saved) {
      forgetRun(refused)
      return showResult(refused)
    }
    takeBack()
    // Along a route there are no pauses, so continue to record while the user reads the message.
    if (kind.isRoute) goOn()
    const content = `${reasonOf(refusal)}\n这次成绩还在手机里`
    const isWanted = await ask({ content, confirmText: '继续比赛', cancelText: '离开' })
    if (isWanted) goOn()
    else if (isWanted === false) await leave()
  }

  /** Shows the result without waiting for the upload, which goes on in the background. */
  async function sendLater(sent: StoredRun) {
    await letGo()
    if (await preload(RESULT_PAGE)) showResult(sent)
    else {
      toast('成绩还没有上传，有网络时会自动上传')
      back()
    }
    void sendEndedRuns()
  }

  /** Closes the page of a refused run. The run stays stored, and is sent again when the app starts next time. */
  async function leave() {
    close()
    await letGo()
    back()
  }

  const letGo = async () => (await held)?.()

  /** Takes back the end of a run, so that it can continue. */
  function takeBack() {
    if (!state.ended) return
    // Forget this upload, even if the servers may have stored the run: the continued, longer run replaces it.
    delete run.unanswered
    delete run.ended
    state.ended = undefined
    storeRun({ ...toRaw(run) })
  }

  function showResult(sent: StoredRun, updatetime = Date.now() / 1000) {
    rest()
    const { poster: cover, title } = entry.data.value?.match ?? {}
    replace(
      RESULT_PAGE,
      {},
      {
        data: {
          ...figuresOf(sent, coefficients.kll_modulus),
          matchId: run.match_id,
          match: { cover, title },
          updatetime,
        },
        // Only the run that finished the event shows the medal, not a later one.
        mayWin: !sent.isExtra || undefined,
        run: sent.id,
        // Simplified to what a screen can show: even a marathon's track can then be stored for a reload of the page.
        lines: recorder.stretches.map(points => simplify(toRaw(points), TOLERANCE_DEGREES)),
        route: kind.isRoute ? route.value : [],
      },
    )
  }

  return {
    end: oneAtATime(async () => {
      if (await mayEnd()) await send()
    }),
    takeBack,
    showResult,
  }
}
