import { verifySelfie } from '@/core/ai-service'
import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/failures'
import { noteRealName } from '@/core/real-name'
import { changeUser, session } from '@/core/session'
import { toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'

/** Who somebody says they are, in the main server's words. Dates have eight digits. */
export interface Identity {
  realname: string
  nation: string
  brithday: string
  card: string
  /** End of the card's validity. */
  card_yxq: string
  sex: string
  card_image1: string
  card_image2: string
}

/** Said to everybody whom the server refuses, whatever its reason. */
const REFUSED = '此身份已实名认证'

/** The server takes it again from the same user. */
export async function fileIdentity(identity: Identity) {
  try {
    await v1.formRealname(identity)
  } catch (error) {
    throw error instanceof Refusal ? new Refusal(REFUSED) : error
  }
}

/** Files who somebody says they are, and has their face matched with it. Only both together prove it. */
export async function proveIdentity(identity: Identity, face: string, time: number) {
  await fileIdentity(identity)
  const person = { idcard: identity.card, realname: identity.realname, img_url: face }
  const { result } = await verifySelfie(person, time)
  toast(result.msg)
  noteRealName(true)
  forgetCard()
  return true
}

/** What was read from the photos of both sides of the card. */
export function photographedIdentity(): Identity {
  const { cardMsg, dateInfo, cardA = '', cardB = '' } = session.vuex_user
  return {
    realname: cardMsg?.name ?? '',
    nation: cardMsg?.nationality ?? '',
    brithday: cardMsg?.birthDate ?? '',
    card: cardMsg?.IDNumber ?? '',
    card_yxq: dateInfo?.endDate ?? '',
    sex: cardMsg?.sex ?? '',
    card_image1: cardA,
    card_image2: cardB,
  }
}

/** Only the last sign of a name shows. */
export const maskedName = (name: string) => name.replace(/.(?=.)/gsu, '*')

/** The first and last sign of a card's number, and as many stars for an old short one. */
export const maskedCard = (card: string) => card[0] + '*'.repeat(16) + card.at(-1)

export function forgetCard() {
  void removeFile(session.vuex_user.face ?? '')
  changeUser({ cardA: '', cardB: '', face: '', cardMsg: undefined, dateInfo: undefined })
}
