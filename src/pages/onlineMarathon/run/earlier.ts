import { isExpected } from '@/core/api/failures'
import { endUnfinishedWalk, fetchUnfinishedWalk, type StepReporting, type UnfinishedWalk } from '@/core/runs/step-walks'
import { hasStoredWorkout } from '@/core/results/workout'
import { ask } from '@/platform/dialogs'
import { HttpFailure, tryLater } from '@/platform/http'
import { onUnload, usePage } from '@/platform/pages'

/** A countdown waits at most this long for the servers' reply about an unfinished walk. */
const REPLY_WAIT_MS = 2000

/**
 * Lets the calling page offer to continue an unfinished walk that the servers have stored. `settled` is called once, as
 * soon as that is decided: with the walk to continue, or with undefined if there is none or the user doesn't want it.
 * `state.isTakenUp` tells whether that has happened.
 */
export function useUnfinishedWalk(
  kind: StepReporting,
  matchId: string,
  state: { isTakenUp: boolean },
  settled: (left?: UnfinishedWalk) => void,
) {
  const { handed, isOnTop, route } = usePage()
  /**
   * Whether the phone has stored the unfinished walk, too. The countdown then asks whether to continue it, so don't ask
   * here.
   */
  const isKnown = !handed.takenUp && hasStoredWorkout(route.path)
  let question: Promise<boolean | undefined> | undefined
  let isOpen = true
  onUnload(() => (isOpen = false))

  /**
   * Asks whether to continue, and remembers the answer if the network fails afterwards. Returns undefined if the user
   * closes the question with the back key: they are asked again after a reload.
   */
  async function isWanted(left: UnfinishedWalk | undefined) {
    if (!left) return false
    if (isKnown || handed.goesOn) return !!handed.goesOn
    question ??= ask({
      content: `上次的${kind.isMatch ? '比赛' : '健步走'}还没有结束，已经走了${left.step}步，要继续吗？\n否则会按当时的步数保存。`,
      confirmText: '接着走',
      cancelText: '重新开始',
    })
    const answer = await question
    if (answer === false) await endUnfinishedWalk(kind, left, matchId)
    return answer
  }

  /** If the network fails, this is tried again later, even if the new walk has begun by then. */
  async function settle() {
    if (!isOpen || state.isTakenUp) return
    try {
      const left = await fetchUnfinishedWalk(kind, matchId)
      if (!isOnTop()) return
      const goesOn = await isWanted(left)
      if (goesOn === undefined || !isOpen) return
      state.isTakenUp = true
      settled(goesOn ? left : undefined)
    } catch (error) {
      if (error instanceof HttpFailure) tryLater(settle)
      else if (!isExpected(error)) throw error
    }
  }

  /**
   * Offers to continue the walk. Returns when a countdown may begin: once the servers have replied or take too long, but
   * not while the user is asked. Returns false if the page was closed meanwhile.
   */
  return async () => {
    await Promise.race([settle(), new Promise(resolve => setTimeout(resolve, REPLY_WAIT_MS))])
    await question
    return isOpen
  }
}
