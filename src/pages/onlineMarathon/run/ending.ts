import { toRaw, type ComputedRef } from 'vue'
import { reasonOf, Refusal } from '@/core/api/failures'
import { isWorthSending, sendRun } from '@/core/runs/send-run'
import { forgetRun } from '@/core/runs/stored'
import { sendEndedRuns } from '@/core/runs/unfinished'
import { ask, busy, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReady, preload, usePage } from '@/platform/pages'
import { oneAtATime } from '@/ui/actions/guards'
import { TOLERANCE_DEGREES, simplify } from '@/ui/runs/track'
import type { RunFigures, RunKind } from './kinds'
import type { useProgress } from './progress'
import type { useRunnerEntry } from './runner-entry'
import type { useStoredRun } from './stored-run'

const QUIT_QUESTION = '你正在参加实时线上赛，结束运动将视为退出比赛。退出比赛将无法获得电子奖章，你确定要退出比赛吗？'
const QUIT_FOR_NOW_QUESTION = '你正在参加实时线上赛，还未达到赛事里程，是否结束此次运动？'

const RESULT_PAGE = '/pages/onlineMarathon/finishMap'

interface RunUnderWay {
  kind: RunKind
  stored: ReturnType<typeof useStoredRun>
  entry: ReturnType<typeof useRunnerEntry>
  progress: ReturnType<typeof useProgress>
  figures: ComputedRef<RunFigures>
  /** Starts to record again, unless it is still going on. */
  go(): void
  /** Stops recording. */
  rest(): void
}

/** Ends the run of the calling page, sends it and shows its result. */
export function useRunEnding({ kind, stored, entry, progress, figures, go, rest }: RunUnderWay) {
  const { replace, back } = usePage()
  const { run, state, recorder } = stored
  const { hasFinished, isCumulative } = entry

  // Load the result's page now, as the run may end offline.
  onReady(() => void preload(RESULT_PAGE))

  /** Asks runners who haven't finished the event whether they want to end their run all the same. */
  function mayEnd() {
    if (state.ended || hasFinished.value || progress.isComplete()) return true
    const content = isCumulative.value && !kind.isRoute ? QUIT_FOR_NOW_QUESTION : QUIT_QUESTION
    return ask({ content, confirmText: '确认', cancelText: '暂不' })
  }

  async function send() {
    if (!state.ended && !isWorthSending(run, recorder.fixes)) {
      rest()
      forgetRun(run)
      return back()
    }
    const ended = stored.end(hasFinished.value)
    const done = busy('正在上传成绩')
    try {
      showResult(await sendRun(ended))
    } catch (error) {
      done()
      if (error instanceof Refusal) return hearNo(error)
      if (error instanceof HttpFailure) return sendLater()
      throw error
    } finally {
      done()
    }
  }

  async function hearNo(refusal: Refusal) {
    // The servers have had the run since it reached the event's distance. They only refuse what came after that.
    if (state.ended?.saved) {
      forgetRun(run)
      return showResult()
    }
    stored.takeBack()
    // Along a route there are no pauses, so continue to record while the user reads the message.
    if (kind.isRoute) go()
    const content = `${reasonOf(refusal)}\n这次成绩还在手机里`
    const goesOn = await ask({ content, confirmText: '继续比赛', cancelText: '离开' })
    if (goesOn) go()
    else if (goesOn === false) await leave()
  }

  /** Closes the page of a refused run. The run stays stored, and is sent again when the app starts next time. */
  async function leave() {
    stored.end(hasFinished.value)
    await stored.release()
    back()
  }

  /** Shows the result without waiting for the upload, which goes on in the background. */
  async function sendLater() {
    await stored.release()
    if (await preload(RESULT_PAGE)) showResult()
    else {
      toast('成绩还没有上传，有网络时会自动上传')
      back()
    }
    void sendEndedRuns()
  }

  function showResult(updatetime = Date.now() / 1000) {
    rest()
    const { poster: cover, title } = entry.data.value?.match ?? {}
    replace(
      RESULT_PAGE,
      {},
      {
        data: { ...figures.value, matchId: run.match_id, match: { cover, title }, updatetime },
        // Only the run that finished the event shows the medal, not a later one.
        mayWin: !state.ended?.isExtra || undefined,
        run: run.id,
        // Simplified to what a screen can show: even a marathon's track can then be stored for a reload of the page.
        lines: recorder.stretches.map(points => simplify(toRaw(points), TOLERANCE_DEGREES)),
        route: recorder.route,
      },
    )
  }

  return {
    end: oneAtATime(async () => {
      if (await mayEnd()) await send()
    }),
    showResult,
  }
}
