import { unixSeconds, uploadImage, verifySelfie } from '@/core/api/ai-service'
import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/api/failures'
import { storeNameProven } from '@/core/account/real-name'
import { toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { recognise, takePhoto, type PhotoSubject } from '@/ui/pictures/take-photo'

/** The identity that a user claims, with the field names of the main server. Dates have eight digits. */
export interface Identity {
  realname: string
  nation: string
  brithday: string
  card: string
  /** End of the identity card's validity. */
  card_yxq: string
  sex: string
  card_image1: string
  card_image2: string
}

/** Sends a claimed identity to the server. The same user may send it again. */
export async function submitIdentity(identity: Identity) {
  try {
    await v1.formRealname(identity)
  } catch (error) {
    // The servers' own message comes first, as the number may just be mistyped. Without one, the user is told that this
    // identity has already been verified.
    throw error instanceof Refusal ? new Refusal(error.message || '此身份已实名认证') : error
  }
}

/**
 * Verifies an identity: sends it to the server, and has the user's face matched with it. Only both together prove it.
 */
export async function proveIdentity(identity: Identity, face: string, time: number) {
  await submitIdentity(identity)
  const person = { idcard: identity.card, realname: identity.realname, img_url: face }
  const { msg } = await verifySelfie(person, time)
  toast(msg)
  storeNameProven(true)
  return true
}

/** Where the photos of an identity are stored, by their kind. */
const UPLOAD_FIELDS = {
  'card-front': { folder: 'card', num: 0 },
  'card-back': { folder: 'card', num: 1 },
  face: { folder: 'face', num: 2 },
} as const

/** Processes an uploaded photo, by its address and the time when it was taken. */
type ProcessPhoto<Result> = (url: string, time: number) => Promise<Result>

/** Uploads a photo and processes it while the user waits. If that fails, says why and returns undefined. */
export async function uploadAndProcessPhoto<Result>(
  subject: PhotoSubject,
  { filePath, time, name }: { filePath: string; time: number; name?: string },
  read: ProcessPhoto<Result>,
) {
  try {
    return await recognise(async () =>
      read(await uploadImage({ filePath, time, name, ...UPLOAD_FIELDS[subject] }), time),
    )
  } finally {
    await removeFile(filePath)
  }
}

/** Lets the user take a photo, then uploads and processes it. `taken` gets the photo's path before the upload. */
export async function takeAndProcessPhoto<Result>(
  subject: PhotoSubject,
  read: ProcessPhoto<Result>,
  taken?: (filePath: string) => unknown,
) {
  const time = unixSeconds()
  const filePath = await takePhoto(subject)
  if (!filePath) return undefined
  await taken?.(filePath)
  return uploadAndProcessPhoto(subject, { filePath, time }, read)
}
