import { readRecord } from '@/platform/pages'
import { packsOf, type Group } from '../game/match'

/** The runners' group and the race pack that the user has chosen for a match. The pages of the sign-up pass them on. */
export interface MatchChoice {
  match_id: string
  /** 1 if only users with a verified name may enter. */
  is_cert: number | string
  taskImg: string
  /** The group of runners. */
  tranches: { id: number; name: string }
  /** The pack of goods for runners, and where it is handed out. */
  shortage: { id: number; tittle: string; site: string; price: string }
}

/** Reads the choice that was passed to a page. Returns undefined if it is missing or incomplete. */
export function readChoice(text?: string) {
  const choice = readRecord<Partial<MatchChoice>>(text)
  const isWhole = choice?.match_id && Number(choice.tranches?.id) && Number(choice.shortage?.id)
  return isWhole ? (choice as MatchChoice) : undefined
}

/** The fields of a match that its confirmation needs, with blank values. */
export const termsBlank = {
  title: '',
  /** In seconds. */
  game_start_time: 0,
  retreat_time: '',
  /** 1 if runners may withdraw until `retreat_time`, 0 if they may not. */
  retreat_status: 1 as number | string,
  retreat_rule: '',
  disclaimer: '',
  is_cert: undefined as number | string | undefined,
  batch: [] as Group[],
}

/** Price and conditions of a sign-up, from the loaded match or, where that lacks them, from the passed choice. */
export function termsOf({ is_cert, tranches, shortage }: MatchChoice, match?: typeof termsBlank) {
  const group = match?.batch.find(({ id }) => id === Number(tranches.id))
  const price = packsOf(group).find(({ id }) => id === Number(shortage.id))?.price ?? shortage.price
  return { price, isFree: Number(price) === 0, needsName: Number(match?.is_cert ?? is_cert) === 1 }
}
