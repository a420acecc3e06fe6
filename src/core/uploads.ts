import { decoded, upload } from '@/platform/http'
import { dataOf } from './answers'
import { $api } from './api/addon'
import { $apis } from './api/shop'
import { endpointConfig } from './config'
import type { Reply } from './reply'
import { session } from './session'

export interface StoredFile {
  /** As records keep it. */
  url: string
  /** With the address of its store. */
  fullurl: string
}
export type FileKind = 'picture' | 'video'
type Send = (path: string, onProgress?: (percent: number) => void) => Promise<StoredFile>

const post =
  (address: string, name: string): Send =>
  async (filePath, onProgress) => {
    const header = { token: session.vuex_user.token ?? '' }
    const { data } = await upload({ url: endpointConfig.app_url + address, filePath, name, header, onProgress })
    return dataOf(decoded(data) as Reply<StoredFile>)
  }

/** The shop says first where its files go. */
const postToShop = (): Send => {
  const ticket = $apis.get<{ uploadurl: string; storage: string; multipart: object }>({
    url: '/fenwshop/common/uploadData',
  })
  return async filePath => {
    const { uploadurl, storage, multipart } = await ticket
    const formData = storage === 'local' ? null : multipart
    const { fullurl } = await $apis.upload<StoredFile>({ url: uploadurl, filePath, name: 'file', formData })
    return { url: fullurl, fullurl }
  }
}

const stores = {
  main: () => post($api.uploadurl, 'file'),
  /** Reports of a race day. */
  race: (kind: FileKind) =>
    kind === 'video' ? post($api.uploadVideo, 'videos') : post($api.uploadleaveurl, 'image[]'),
  shop: postToShop,
}
export type Store = keyof typeof stores

/** Gets ready to send files that belong together: `const { url } = await uploadTo('main')(path)`. */
export const uploadTo = (store: Store, kind: FileKind = 'picture') => stores[store](kind)
