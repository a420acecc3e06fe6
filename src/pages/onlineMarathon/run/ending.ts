import { shallowRef, toRaw, type ComputedRef } from 'vue'
import { reasonOf, Refusal } from '@/core/failures'
import { isWorthSending, sendRun } from '@/core/runs/sending'
import { forgetRun, keepRun, type holdRun, type StoredRun } from '@/core/runs/stored'
import { endRun, sendEndedRuns } from '@/core/runs/unfinished'
import { ask, busy } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { once } from '@/ui/actions/guards'
import { FINEST, thin } from '@/ui/runs/track'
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

interface Ended {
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
export function useEnding({ kind, run, recorder, signUp, whole, coefficients, held, rest, goOn }: Ended) {
  const { replace, back } = usePage()
  const { alldistance, isCumulative, route, standard } = signUp

  /** As it was when it was ended, until it has arrived or was refused: nobody's time grows while a network is sought. */
  const ended = shallowRef(run.ended === undefined ? undefined : { ...toRaw(run) })

  const isComplete = () =>
    !!signUp.data.value &&
    whole.value >= alldistance.value * (kind.isRoute ? AT_FINISH : 1) &&
    (!kind.isRoute || passStandardMet(run.ncount, route.value.length, standard.value))

  const mayEnd = () => {
    const content = isCumulative.value && !kind.isRoute ? QUIT_FOR_NOW : QUIT
    return (
      ended.value ||
      signUp.hasFinished.value ||
      isComplete() ||
      ask({ content, confirmText: '确认', cancelText: '暂不' })
    )
  }

  async function send(): Promise<void> {
    if (!ended.value && !isWorthSending(run, recorder.fixes)) {
      rest()
      forgetRun(run)
      return back()
    }
    const sent = (ended.value ??= endRun({ ...toRaw(run) }))
    const done = busy('正在上传成绩')
    try {
      return showResult(sent, await sendRun(sent))
    } catch (error) {
      done()
      if (error instanceof Refusal) return hearNo(sent, error)
      if (error instanceof HttpFailure) return wait()
      throw error
    } finally {
      done()
    }
  }

  async function hearNo(refused: StoredRun, refusal: Refusal) {
    if (refused.saved) {
      forgetRun(refused)
      return showResult(refused, Date.now() / 1000)
    }
    takeBack()
    // Along a route nobody rests, not even to read this.
    if (kind.isRoute) goOn()
    const content = `${reasonOf(refusal)}\n这次比赛还在手机里`
    const isWanted = await ask({ content, confirmText: '继续比赛', cancelText: '离开' })
    if (isWanted) goOn()
    else if (isWanted === false) await leave()
  }

  async function wait() {
    const again = await ask({
      content: '网络不好，成绩还没有送到。它存在手机里，有网络时会自动上传。',
      confirmText: '再试一次',
      cancelText: '自动上传',
    })
    if (again) return send()
    if (again === false) return leave()
  }

  /** From now on it is sent by itself. */
  async function leave() {
    ended.value ??= endRun({ ...toRaw(run) })
    const release = await held
    release?.()
    back()
    void sendEndedRuns()
  }

  /** The run goes on after all. */
  function takeBack() {
    if (!ended.value) return
    // Should the servers have it as it was, they take what it becomes in its place.
    delete run.unanswered
    delete run.ended
    ended.value = undefined
    keepRun({ ...toRaw(run) })
  }

  function showResult(sent: StoredRun, updatetime: number) {
    rest()
    const { poster: cover, title } = signUp.data.value?.match ?? {}
    replace(
      './finishMap',
      {},
      {
        data: {
          ...figuresOf(sent, coefficients.kll_modulus),
          matchId: run.match_id,
          match: { cover, title },
          updatetime,
        },
        // The medal belongs to the run that won it: the servers may have its way already.
        mayWin: !signUp.hasFinished.value || sent.saved,
        // What a screen can show of a marathon outlives a reload of the result.
        lines: recorder.stretches.map(points => thin(toRaw(points), FINEST)),
        route: kind.isRoute ? route.value : [],
      },
    )
  }

  return {
    end: once(async () => {
      if (await mayEnd()) await send()
    }),
    ended,
    takeBack,
  }
}
