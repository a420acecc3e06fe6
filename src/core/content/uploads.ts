import { parseJsonOrText, upload, type Fields } from '@/platform/http'
import { uploadImage } from '../api/ai-service'
import { parseReply } from '../api/client'
import { shop, withCode } from '../api/shop'
import { config, endpointConfig } from '../config'
import { Refusal } from '../api/failures'
import { isRecord, parseRecord } from '../api/records'
import { session } from '../session/session'

export interface StoredFile {
  /** The address to store in records. It may lack the host. */
  url: string
  /** The complete address, with the store's host. */
  fullurl: string
}
export type FileKind = 'picture' | 'video'
type Send = (path: string, onProgress?: (percent: number) => void, signal?: AbortSignal) => Promise<StoredFile>

const post =
  (path: string, name: string): Send =>
  async (filePath, onProgress, signal) => {
    const token = session.vuex_token
    const url = endpointConfig.app_url + path
    const answer = await upload({ url, filePath, name, header: { token }, onProgress, signal })
    return storedIn(parseReply({ ...answer, data: parseJsonOrText(answer.data) }, 'any', token).data)
  }

function storedIn(data: unknown): StoredFile {
  if (!isRecord(data)) throw new Refusal('文件上传失败，请重试')
  const { url, fullurl } = data
  if (typeof url !== 'string' && typeof fullurl !== 'string') throw new Refusal('文件上传失败，请重试')
  return { url: String(url ?? fullurl), fullurl: String(fullurl ?? url) }
}

/**
 * Uploads files for the shop. The shop first sends the address to which they go. That may be an outside store, which
 * must not get the session's token.
 */
const postToShop = (): Send => {
  const ticket = shop.uploadTicket()
  return async (filePath, onProgress, signal) => {
    const { uploadurl, storage, multipart } = parseRecord(await ticket, {
      uploadurl: '',
      storage: '',
      multipart: {} as Fields,
    })
    if (!uploadurl) throw new Refusal('文件上传失败，请重试')
    const ours = new URL(`${config.appurl}/`, location.href)
    // An address without a host belongs to our own servers, and is appended to their base URL, with or without a slash.
    const address = new URL(uploadurl.replace(/^\/(?!\/)/, ''), ours)
    const answer = await upload({
      url: address.href,
      filePath,
      name: 'file',
      formData: storage === 'local' ? {} : multipart,
      header: address.origin === ours.origin ? { token: session.vuex_token } : {},
      onProgress,
      signal,
    })
    const { fullurl } = storedIn(parseReply(withCode({ ...answer, data: parseJsonOrText(answer.data) })).data)
    return { url: fullurl, fullurl }
  }
}

/** Uploads photos for the AI service, which has a store of its own. */
const postToReader = (folder: 'face' | 'ocr') => (): Send => async filePath => {
  const url = await uploadImage({ filePath, folder })
  return { url, fullurl: url }
}

const stores = {
  main: () => post('/api/Common/upload', 'file'),
  /** Uploads files for reports from a race day. */
  race: (kind: FileKind) =>
    kind === 'video'
      ? post('/addons/match/Combined/Video', 'videos')
      : post('/addons/match/Combined/leaveImage', 'image[]'),
  shop: postToShop,
  face: postToReader('face'),
  ocr: postToReader('ocr'),
  /** Leaves the file on the phone, as no server needs it yet. */
  phone: (): Send => async path => ({ url: path, fullurl: path }),
}
export type UploadStore = keyof typeof stores

/** Returns a function that uploads files which belong together: `const { url } = await uploadTo('main')(path)`. */
export const uploadTo = (store: UploadStore, kind: FileKind = 'picture') => stores[store](kind)
