import { evenRefused, Refusal } from '@/core/failures'
import { take } from '@/core/records'
import { hasWorkout } from '@/core/runs/workout'
import { ask } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import type { StepKind, Unfinished } from './steps'

/** What the servers keep of an earlier part, which may belong to the walk of the calling page. */
export function useEarlierPart(kind: StepKind, matchId: string) {
  const { handed, isOnTop, route } = usePage()
  /** The phone asks about that one, or has: the servers have the same. */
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
    // Otherwise the next report would take its place.
    if (answer === false) await evenRefused(kind.save({ ...left, match_id: matchId }))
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

/** A "no" means nothing. */
async function askUnfinished({ unfinished, isMatch }: StepKind, matchId: string): Promise<Unfinished | undefined> {
  try {
    const left = take(await unfinished(), { time: 0, step: 0, match_id: '' })
    const [time, step] = [Number(left.time), Number(left.step)]
    const isOther = isMatch && String(left.match_id) !== matchId
    return time > 0 && step > 0 && !isOther ? { time, step } : undefined
  } catch (error) {
    if (error instanceof Refusal) return undefined
    throw error
  }
}
