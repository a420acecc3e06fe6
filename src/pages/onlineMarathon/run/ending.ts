import { toRaw, type ComputedRef } from 'vue'
import { reasonOf, Refusal } from '@/core/failures'
import { isWorthSending, sendRun } from '@/core/runs/sending'
import { forgetRun, keepRun, type holdRun, type StoredRun } from '@/core/runs/stored'
import { endRun, sendEndedRuns } from '@/core/runs/unfinished'
import { ask, busy, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReady, preload, usePage } from '@/platform/pages'
import { oneAtATime } from '@/ui/actions/guards'
import { TOLERANCE_DEGREES, simplify } from '@/ui/runs/track'
import { passStandardMet } from './check-points'
import { figuresOf, type RunKind } from './kinds'
import type { Recorder } from './recorder'
import type { useSignUp } from './sign-up'

const QUIT = '你正在参加实时线上赛，结束运动将视为退出比赛。退出比赛将无法获得电子奖章，你确定要退出比赛吗？'
const QUIT_FOR_NOW = '你正在参加实时线上赛，还未达到赛事里程，是否结束此次运动？'

/**
 * The part of a route at which somebody is at its finish: no receiver tells it more exactly. Without a finish to stand at,
 * whoever is short of the distance can run the rest, and is told so.
 */
const AT_FINISH = 0.995

const RESULT = '/pages/onlineMarathon/finishMap'

export interface Ending {
  /** The run as it was when it was ended, until it was refused: nobody's time grows while a network is sought. */
  ended?: StoredRun
}

interface Ended {
  state: Ending
  kind: RunKind
  run: StoredRun
  recorder: Recorder
  signUp: ReturnType<typeof useSignUp>
  /** Kilometres that count for the event. */
  whole: ComputedRef<number>
  coefficients: { kll_modulus: number }
  held: ReturnType<typeof holdRun>
  /** Records no further: what is over must not be stored again. */
  rest(): void
  /** The run continues after all. */
  goOn(): void
}

/** Ends the run of the calling page, sends it and shows its result. */
export function useEnding({ state, kind, run, recorder, signUp, whole, coefficients, held, rest, goOn }: Ended) {
  const { replace, back } = usePage()
  const { alldistance, isCumulative, route, standard } = signUp

  // The run may end where no network reaches.
  onReady(() => void preload(RESULT))

  const close = () => (state.ended ??= endRun({ ...toRaw(run), isExtra: signUp.hasFinished.value && !run.saved }))

  const isComplete = () =>
    !!signUp.data.value &&
    whole.value >= alldistance.value * (kind.isRoute ? AT_FINISH : 1) &&
    (!kind.isRoute || passStandardMet(run.ncount, route.value.length, standard.value))

  const mayEnd = () => {
    const content = isCumulative.value && !kind.isRoute ? QUIT_FOR_NOW : QUIT
    return (
      !!state.ended ||
      signUp.hasFinished.value ||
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
    // Along a route nobody rests, not even to read this.
    if (kind.isRoute) goOn()
    const content = `${reasonOf(refusal)}\n这次成绩还在手机里`
    const isWanted = await ask({ content, confirmText: '继续比赛', cancelText: '离开' })
    if (isWanted) goOn()
    else if (isWanted === false) await leave()
  }

  /** Nobody needs to wait for it: what it came to is known, and it reaches the servers by itself. */
  async function sendLater(sent: StoredRun) {
    await letGo()
    if (await preload(RESULT)) showResult(sent)
    else {
      toast('成绩还没有上传，有网络时会自动上传')
      back()
    }
    void sendEndedRuns()
  }

  /** Leaves a run that was refused just now: it is sent again at the next start. */
  async function leave() {
    close()
    await letGo()
    back()
  }

  const letGo = async () => (await held)?.()

  /** The run goes on after all. */
  function takeBack() {
    if (!state.ended) return
    // Should the servers have it as it was, they take what it becomes in its place.
    delete run.unanswered
    delete run.ended
    state.ended = undefined
    keepRun({ ...toRaw(run) })
  }

  function showResult(sent: StoredRun, updatetime = Date.now() / 1000) {
    rest()
    const { poster: cover, title } = signUp.data.value?.match ?? {}
    replace(
      RESULT,
      {},
      {
        data: {
          ...figuresOf(sent, coefficients.kll_modulus),
          matchId: run.match_id,
          match: { cover, title },
          updatetime,
        },
        // The medal belongs to the run that won it: the servers may have its way already.
        mayWin: !sent.isExtra || undefined,
        run: sent.id,
        // What a screen can show of a marathon outlives a reload of the result.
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
