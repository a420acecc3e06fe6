import { usePrivateDraft } from '@/core/account/private-draft'
import { pageStack } from '@/platform/pages'
import type { Identity } from './identity'

/** An identity card, as read from the photos of its two sides. Dates have eight digits. */
export const NO_CARD = {
  /** Addresses of the photos: `cardA` shows the front, `cardB` the back. */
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
export type IdentityCard = typeof NO_CARD

/**
 * The data of the identity card, shared by the pages that photograph the card, check its data and match the face.
 * Stored with the first of these pages, `getCard`.
 */
export const useIdentityCard = () =>
  usePrivateDraft(
    NO_CARD,
    pageStack.value.findLast(({ route }) => route.path === 'pages/my/getCard'),
  )

export const identityOf = (card: IdentityCard): Identity => ({
  realname: card.name,
  nation: card.nationality,
  brithday: card.birthDate,
  card: card.IDNumber,
  card_yxq: card.endDate,
  sex: card.gender,
  card_image1: card.cardA,
  card_image2: card.cardB,
})

/** Hides all characters of a name but the last. */
export const maskedName = (name: string) => name.replace(/.(?=.)/gsu, '*')

/**
 * Shows the first and last character of a card's number, always with 16 stars between, even if the number is an old
 * short one.
 */
export const maskedCard = (card: string) => card[0] + '*'.repeat(16) + card.at(-1)
