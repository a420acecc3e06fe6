import md5 from 'spark-md5'
import { parseJsonOrText, request, upload, type Fields, type HttpResponse } from '@/platform/http'
import { parseReply, type Reply } from './client'
import { waitIfHeld } from './held'
import { config, endpointConfig } from '../config'
import { Refusal } from './failures'
import { session } from '../session/session'
import { isRecord, isThere, parseRecord } from './records'

/** What the service reads from the two sides of an identity card. Dates have eight digits. */
const PORTRAIT_SIDE = { name: '', gender: '', nationality: '', birthDate: '', IDNumber: '' }
const EMBLEM_SIDE = { startDate: '', endDate: '', issue: '' }

const { aiAppId: app_id, aiKey } = config

/** Signature of requests to the AI service. It is the same for every request and every user. */
export const getToken = () => md5.hash(md5.hash(`app_id=${app_id}&key=${aiKey}`) + app_id + aiKey).toUpperCase()

/** The present time in seconds since 1970, as the AI service expects it. */
export const unixSeconds = () => Math.round(Date.now() / 1000)

interface Photo {
  filePath: string
  /** Kind of photo: an identity card, a face, or text to be read. */
  folder: 'card' | 'face' | 'ocr'
  /** For photos that prove an identity: 0 the card's portrait side, 1 its emblem side, 2 the face. */
  num?: number
  time?: number
  name?: string
}

/** Uploads a photo to the object store, and returns its address. */
export async function uploadImage({ filePath, folder, num, time = unixSeconds(), name = photoName(time, num) }: Photo) {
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
  return parseAiReply<{ url: string }>({ ...answer, data: parseJsonOrText(answer.data) }, 'url').data.url
}

const photoName = (time: number, num?: number) =>
  `${[session.vuex_user.user_id, time, num].filter(part => part !== undefined).join('-')}.jpg`

/** Address of a smaller version of a stored photo: quick to load, and still legible. */
export const resizedPhotoUrl = (address: string, format: 'jpg' | 'webp' = 'jpg') =>
  `${address}?x-oss-process=image/resize,p_80/format,${format}/quality,q_80`

async function readCard<Side extends object>(img_url: string, side: 'face' | 'back', model: Side) {
  const { data, msg } = await signedRead('recognize_identity_card/getData', {
    user_id: session.vuex_user.id,
    img_url,
    side,
  })
  return { ...parseRecord(isThere(data) ? data : {}, model), msg }
}

/** Reads the owner's data from a photo of an identity card's portrait side. */
export async function getIdCardInfo(img: string) {
  const answer = await readCard(img, 'face', { frontResult: PORTRAIT_SIDE })
  if (!answer.frontResult.IDNumber) throw new Refusal()
  return answer
}

/** Reads the period of validity and the issuing office of an identity card from a photo of its emblem side. */
export const getIdCardBack = (img: string) => readCard(img, 'back', { backResult: EMBLEM_SIDE })

/** Recognises the face on a photo, and returns the number of that person's identity card. */
export const getFaceInfo = (img: string) => signedRead<{ card: string }>('face/checkFace', { img_url: img })

/**
 * Returns the identity number of the person whose pass was scanned. Throws the service's message if the pass names
 * nobody, for example because it has expired.
 */
export const getPassInfo = async (code: string) =>
  parseAiReply<{ idcard: string }>(await sendSigned('nerlu/getUserInfo', { code }), 'idcard').data.idcard

/** Kind of health document: 1 a test report, 2 a vaccination record. */
export type HealthDocumentKind = 1 | 2

/** Reads the data on the photo of a test report or vaccination record. */
export async function readHealthDocument(img_url: string, type: HealthDocumentKind) {
  const { user_id } = session.vuex_user
  const answer = await sendUnsigned('recognize_character/getDataCommon', { user_id, img_url, type })
  return parseRecord(parseAiReply<object>(answer, 'content').data, { content: {} }).content
}

/** Reads a number from a photo. */
export const getORCInfo = (img: string) =>
  signedRead<{ content: string }>('recognize_character/getDataCommon', {
    user_id: session.vuex_user.id,
    img_url: img,
    type: 3,
  })

/** Checks whether a photo shows the face of the person with this name and identity number. */
export function verifySelfie(person: { idcard: string; realname: string; img_url: string }, time = unixSeconds()) {
  const query = `?token=${getToken()}&app_id=${app_id}&time=${time}`
  return postUnsigned(`recognize_identity_card/verifySelfieIdNumber${query}`, {
    app_id,
    user_id: session.vuex_user.id,
    ...person,
  })
}

const sendSigned = (path: string, fields: Fields) =>
  request({ url: addressOf(path), data: { app_id, time: unixSeconds(), token: getToken(), ...fields } })

const signedRead = async <Data>(path: string, fields: Fields) => parseAiReply<Data>(await sendSigned(path, fields))

const sendUnsigned = async (path: string, fields: Fields) =>
  request({ url: addressOf(path), method: 'POST', data: await waitIfHeld(path, fields) })

/** Sends a request that needs no signature. */
export const postUnsigned = async <Data>(path: string, fields: Fields) =>
  parseAiReply<Data>(await sendUnsigned(path, fields))

const addressOf = (path: string) => `${endpointConfig.base_url}/ai/${path}`

/**
 * Converts a reply of the AI service into the form that the other servers' replies have. Code 200 is a success, any
 * other below 500 a refusal. Some endpoints send other codes on success. For these, `found` names a field of the data
 * that only successful replies fill.
 */
function parseAiReply<Data>(answer: HttpResponse, found?: string) {
  const { result, data } = isRecord(answer.data) ? answer.data : {}
  const { code: told, msg } = isRecord(result) ? result : {}
  const isYes = found ? isRecord(data) && !!data[found] : Number(told) === 200
  const code = isYes ? 1 : Number(told) >= 500 ? told : 0
  return parseReply({ ...answer, data: isRecord(answer.data) ? { code, msg, data } : answer.data }) as Reply<Data>
}
