import { readRecord } from '@/platform/pages'
import { packsOf, type Group } from '../game/match'

/** What somebody chose at a match and takes on to the sign-up; the pages hand it to each other. */
export interface MatchChoice {
  match_id: string
  /** 1: only for those who have proved their name. */
  is_cert: number | string
  taskImg: string
  /** The group. */
  tranches: { id: number; name: string }
  /** The pack, with where it is handed out. */
  shortage: { id: number; tittle: string; site: string; price: string }
}

/** Nothing when the page was opened without one, or with half of it. */
export function readChoice(text?: string) {
  const choice = readRecord<Partial<MatchChoice>>(text)
  const isWhole = choice?.match_id && Number(choice.tranches?.id) && Number(choice.shortage?.id)
  return isWhole ? (choice as MatchChoice) : undefined
}

/** A match, as far as its confirmation takes it. */
export const termsBlank = {
  title: '',
  /** In seconds. */
  game_start_time: 0,
  retreat_time: '',
  /** 1 somebody may withdraw until then, 0 nobody may. */
  retreat_status: 1 as number | string,
  retreat_rule: '',
  disclaimer: '',
  is_cert: undefined as number | string | undefined,
  batch: [] as Group[],
}

/** The servers say what it costs and who may enter; what was handed over counts only where they don't. */
export function termsOf({ is_cert, tranches, shortage }: MatchChoice, match?: typeof termsBlank) {
  const group = match?.batch.find(({ id }) => id === Number(tranches.id))
  const price = packsOf(group).find(({ id }) => id === Number(shortage.id))?.price ?? shortage.price
  return { price, isFree: Number(price) === 0, needsName: Number(match?.is_cert ?? is_cert) === 1 }
}
