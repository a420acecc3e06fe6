import { askUnfinished, saveUnfinished, type StepKind, type Unfinished } from '@/core/runs/step-walks'
import { hasWorkout } from '@/core/runs/workout'
import { ask } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'

/** What the servers keep of an earlier part, which may belong to the walk of the calling page. */
export function useEarlierPart(kind: StepKind, matchId: string) {
  const { handed, isOnTop, route } = usePage()
  /** The phone has kept the earlier part, too, and asks about it itself: nobody is asked twice. */
  const isKnown = !handed.takenUp && hasWorkout(route.path)
  let question: Promise<boolean | undefined> | undefined

  /** Asks once, however often the network is lost over what comes of it. The back key decides nothing. */
  async function isWanted(left: Unfinished) {
    if (isKnown || handed.goesOn) return !!handed.goesOn
    question ??= ask({
      content: `上次的${kind.isMatch ? '比赛' : '健步走'}还没有结束，已经走了${left.step}步，要继续吗？\n否则会按当时的步数保存。`,
      confirmText: '接着走',
      cancelText: '重新开始',
    })
    const answer = await question
    if (answer === undefined) question = undefined
    if (answer === false) await saveUnfinished(kind, left, matchId)
    return answer
  }

  return {
    /** Answers the part that goes on in this walk, false for none, and nothing as long as nobody says so. */
    async find() {
      const left = await askUnfinished(kind, matchId)
      if (!isOnTop()) return undefined
      const answer = !!left && (await isWanted(left))
      return answer ? left : answer
    },
    answered: () => question,
  }
}
