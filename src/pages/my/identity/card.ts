import { usePrivateDraft } from '@/core/private-draft'
import { pageStack } from '@/platform/pages'
import type { Identity } from './identity'

/** An identity card as the photos of its two sides say it. Dates have eight digits. */
export const NO_CARD = {
  /** Addresses of the photos. */
  cardA: '',
  cardB: '',
  name: '',
  gender: '',
  nationality: '',
  birthDate: '',
  IDNumber: '',
  startDate: '',
  endDate: '',
  issue: '',
}
export type Card = typeof NO_CARD

/** One page photographs the card, others check and match it. It goes with the first of them. */
export const useCard = () =>
  usePrivateDraft(
    NO_CARD,
    pageStack.value.findLast(({ route }) => route.path === 'pages/my/getCard'),
  )

export const identityOf = (card: Card): Identity => ({
  realname: card.name,
  nation: card.nationality,
  brithday: card.birthDate,
  card: card.IDNumber,
  card_yxq: card.endDate,
  sex: card.gender,
  card_image1: card.cardA,
  card_image2: card.cardB,
})

/** Only the last sign of a name shows. */
export const maskedName = (name: string) => name.replace(/.(?=.)/gsu, '*')

/** The first and last sign of a card's number, and as many stars for an old short one. */
export const maskedCard = (card: string) => card[0] + '*'.repeat(16) + card.at(-1)
