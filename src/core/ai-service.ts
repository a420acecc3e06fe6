import md5 from 'spark-md5'
import { decoded, request, upload, type Fields, type HttpResponse } from '@/platform/http'
import { read, type Reply } from './api/client'
import { waitIfHeld } from './api/held'
import { config, endpointConfig } from './config'
import { Refusal } from './failures'
import { session } from './session'
import { isRecord, isThere, take } from './records'

/** What an identity card says: on the side with the portrait, and on that with the emblem. Dates have eight digits. */
const FRONT = { name: '', gender: '', nationality: '', birthDate: '', IDNumber: '' }
const BACK = { startDate: '', endDate: '', issue: '' }

const { aiAppId: app_id, aiKey } = config

/** Signs calls; the same for every call and every user. */
export const getToken = () => md5.hash(md5.hash(`app_id=${app_id}&key=${aiKey}`) + app_id + aiKey).toUpperCase()

/** Since 1970, as the service counts. */
export const seconds = () => Math.round(Date.now() / 1000)

interface Photo {
  filePath: string
  /** The kind of photo: an identity card, a face, or something to be read. */
  folder: 'card' | 'face' | 'ocr'
  /** In the identity chain: 0 the card's portrait, 1 its emblem, 2 the face. */
  num?: number
  time?: number
  name?: string
}

/** Puts a photo into the object store; answers its address. */
export async function uploadImage({ filePath, folder, num, time = seconds(), name = photoName(time, num) }: Photo) {
  const answer = await upload({
    url: addressOf('face/aliOssUpload'),
    filePath,
    name: 'file',
    formData: {
      endpoint: config.ossEndpoint,
      bucket: 'tolvar-action',
      object: folder,
      file_name: name,
      token: getToken(),
      PhotoId: num,
    },
  })
  return hear<{ url: string }>({ ...answer, data: decoded(answer.data) }, 'url').data.url
}

const photoName = (time: number, num?: number) =>
  `${[session.vuex_user.user_id, time, num].filter(part => part !== undefined).join('-')}.jpg`

/** The stored photo at a size that is quick to send and still good to read. */
export const resized = (address: string, format: 'jpg' | 'webp' = 'jpg') =>
  `${address}?x-oss-process=image/resize,p_80/format,${format}/quality,q_80`

async function readCard<Side extends object>(img_url: string, side: 'face' | 'back', model: Side) {
  const { data, msg } = await signedRead('recognize_identity_card/getData', {
    user_id: session.vuex_user.id,
    img_url,
    side,
  })
  return { ...take(isThere(data) ? data : {}, model), msg }
}

/** Reads who an identity card belongs to. */
export async function getIdCardInfo(img: string) {
  const answer = await readCard(img, 'face', { frontResult: FRONT })
  if (!answer.frontResult.IDNumber) throw new Refusal()
  return answer
}

/** Reads how long it is valid. */
export const getIdCardBack = (img: string) => readCard(img, 'back', { backResult: BACK })

/** Finds whose face it is, by the number of their identity card. */
export const getFaceInfo = (img: string) => signedRead<{ card: string }>('face/checkFace', { img_url: img })

/** Finds whose pass it is. A pass that names nobody may have run out: its reader says so. */
export const getPassInfo = async (code: string) =>
  hear<{ idcard: string }>(await ask('nerlu/getUserInfo', { code }), 'idcard').data.idcard

/** What a paper is: 1 a test report, 2 a vaccination record. */
export type PaperKind = 1 | 2

/** Reads what stands on the photo of a paper. */
export async function readPaper(img_url: string, type: PaperKind) {
  const { user_id } = session.vuex_user
  const answer = await plainly('recognize_character/getDataCommon', { user_id, img_url, type })
  return take(hear<object>(answer, 'content').data, { content: {} }).content
}

/** Reads a number from a photo. */
export const getORCInfo = (img: string) =>
  signedRead<{ content: string }>('recognize_character/getDataCommon', {
    user_id: session.vuex_user.id,
    img_url: img,
    type: 3,
  })

/** Asks whether a face belongs to the person of that name and number. */
export function verifySelfie(person: { idcard: string; realname: string; img_url: string }, time = seconds()) {
  const query = `?token=${getToken()}&app_id=${app_id}&time=${time}`
  return plainPost(`recognize_identity_card/verifySelfieIdNumber${query}`, {
    app_id,
    user_id: session.vuex_user.id,
    ...person,
  })
}

const ask = (path: string, fields: Fields) =>
  request({ url: addressOf(path), data: { app_id, time: seconds(), token: getToken(), ...fields } })

const signedRead = async <Data>(path: string, fields: Fields) => hear<Data>(await ask(path, fields))

const plainly = async (path: string, fields: Fields) =>
  request({ url: addressOf(path), method: 'POST', data: await waitIfHeld(path, fields) })

/** Asks what needs no signature. */
export const plainPost = async <Data>(path: string, fields: Fields) => hear<Data>(await plainly(path, fields))

const addressOf = (path: string) => `${endpointConfig.base_url}/ai/${path}`

/**
 * Turns the service's answer, which has a form of its own, into one like all others: 200 is its yes, and up to 499 it
 * says why not. Some of its readers say anything of success: there it counts that they have `found` something.
 */
function hear<Data>(answer: HttpResponse, found?: string) {
  const { result, data } = isRecord(answer.data) ? answer.data : {}
  const { code: told, msg } = isRecord(result) ? result : {}
  const isYes = found ? isRecord(data) && !!data[found] : Number(told) === 200
  const code = isYes ? 1 : Number(told) >= 500 ? told : 0
  return read({ ...answer, data: isRecord(answer.data) ? { code, msg, data } : answer.data }) as Reply<Data>
}
