import { endUnfinishedWalk, fetchUnfinishedWalk, type StepReporting, type UnfinishedWalk } from '@/core/runs/step-walks'
import { hasStoredWorkout } from '@/core/results/workout'
import { ask } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'

/** Lets the calling page offer to continue an unfinished walk that the servers have stored. */
export function useUnfinishedWalk(kind: StepReporting, matchId: string) {
  const { handed, isOnTop, route } = usePage()
  /**
   * Whether the phone has stored the unfinished walk, too. The countdown then asks whether to continue it, so don't ask
   * here.
   */
  const isKnown = !handed.takenUp && hasStoredWorkout(route.path)
  let question: Promise<boolean | undefined> | undefined

  /**
   * Asks whether to continue, and remembers the answer if the network fails afterwards. If the user closes the question
   * with the back key, the next call asks again.
   */
  async function isWanted(left: UnfinishedWalk) {
    if (isKnown || handed.goesOn) return !!handed.goesOn
    question ??= ask({
      content: `上次的${kind.isMatch ? '比赛' : '健步走'}还没有结束，已经走了${left.step}步，要继续吗？\n否则会按当时的步数保存。`,
      confirmText: '接着走',
      cancelText: '重新开始',
    })
    const answer = await question
    if (answer === undefined) question = undefined
    if (answer === false) await endUnfinishedWalk(kind, left, matchId)
    return answer
  }

  return {
    /**
     * Returns the unfinished walk to continue: false if there is none or the user doesn't want it, undefined until the
     * user has decided.
     */
    async find() {
      const left = await fetchUnfinishedWalk(kind, matchId)
      if (!isOnTop()) return undefined
      const answer = !!left && (await isWanted(left))
      return answer ? left : answer
    },
    answered: () => question,
  }
}
