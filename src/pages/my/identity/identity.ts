import { seconds, uploadImage, verifySelfie } from '@/core/ai-service'
import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/failures'
import { noteRealName } from '@/core/real-name'
import { toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { recognise, takePhoto, type Aim } from '@/ui/pictures/take-photo'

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

/** The server takes it again from the same user. */
export async function fileIdentity(identity: Identity) {
  try {
    await v1.formRealname(identity)
  } catch (error) {
    // Whoever has mistyped a figure must not hear that somebody else is them.
    throw error instanceof Refusal ? new Refusal(error.message || '此身份已实名认证') : error
  }
}

/** Files who somebody says they are, and has their face matched with it. Only both together prove it. */
export async function proveIdentity(identity: Identity, face: string, time: number) {
  await fileIdentity(identity)
  const person = { idcard: identity.card, realname: identity.realname, img_url: face }
  const { msg } = await verifySelfie(person, time)
  toast(msg)
  noteRealName(true)
  return true
}

/** How the photos of an identity are stored. */
const STORE = {
  'card-front': { folder: 'card', num: 0 },
  'card-back': { folder: 'card', num: 1 },
  face: { folder: 'face', num: 2 },
} as const

/** Works on the address of a stored photo, and on the time when it was taken. */
type Read<Result> = (url: string, time: number) => Promise<Result>

/** Stores a photo and works on it while the user waits. Answers nothing when that fails, and says why. */
export async function readPhoto<Result>(
  aim: Aim,
  { filePath, time, name }: { filePath: string; time: number; name?: string },
  read: Read<Result>,
) {
  try {
    return await recognise(async () => read(await uploadImage({ filePath, time, name, ...STORE[aim] }), time))
  } finally {
    await removeFile(filePath)
  }
}

/** The same for a photo that the user takes now. */
export async function photograph<Result>(aim: Aim, read: Read<Result>, taken?: (filePath: string) => unknown) {
  const time = seconds()
  const filePath = await takePhoto(aim)
  if (!filePath) return undefined
  await taken?.(filePath)
  return readPhoto(aim, { filePath, time }, read)
}
