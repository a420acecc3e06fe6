import {
  getFaceInfo,
  getIdCardInfo,
  getORCInfo,
  getPassInfo,
  resizedPhotoUrl,
  uploadImage,
} from '@/core/api/ai-service'
import type { Reply } from '@/core/api/client'
import { isReplyLost, Refusal } from '@/core/api/failures'
import { isThere, parseRecord } from '@/core/api/records'
import { ask, busy, toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { pickFiles } from '@/platform/pick'
import { scan } from '@/platform/scanner'
import { recognise } from '@/ui/pictures/take-photo'

/** Identifies a runner to the servers: by event pass, identity card or bib number. */
export interface RunnerCode {
  type: 'dc_code' | 'id_card' | 'number'
  code: string
}
/** Reads a runner's code. Returns undefined if staff cancel, or if nothing is recognised. */
type Reader = () => Promise<RunnerCode | undefined>

const runnerCode = (type: RunnerCode['type'], code?: string) => (code ? { type, code } : undefined)

const scanCode =
  (type: RunnerCode['type']): Reader =>
  async () =>
    runnerCode(type, await scan())

const photographCode =
  (type: RunnerCode['type'], photo: { folder: 'card' | 'face' | 'ocr'; num?: number }, read: typeof readBib): Reader =>
  async () => {
    const [filePath] = await pickFiles({ camera: 'back', sharp: true })
    if (!filePath) return undefined
    try {
      return runnerCode(type, await recogniseCode(async () => read(await uploadImage({ ...photo, filePath }))))
    } finally {
      // Photos of runners' cards and faces must not stay on the phones of staff.
      void removeFile(filePath)
    }
  }

/** Returns the code that `read` finds. If there is none, says so and returns undefined. */
const recogniseCode = (read: () => Promise<string>) =>
  recognise(async () => {
    const code = await read()
    if (!code) throw new Refusal()
    return code
  })

const readBib = async (photo: string) => parseFields((await getORCInfo(photo)).data, { content: '' }).content
const readFace = async (photo: string) => parseFields((await getFaceInfo(photo)).data, { card: '' }).card
/** Returns the fields of a reply about a photo. The reply is empty if nothing was found on the photo. */
const parseFields = <Model extends object>(data: unknown, model: Model) => parseRecord(isThere(data) ? data : {}, model)
const readCard = async (photo: string) => (await getIdCardInfo(resizedPhotoUrl(photo))).frontResult.IDNumber

export const readers = {
  pass: scanCode('dc_code'),
  barcode: scanCode('number'),
  bib: photographCode('number', { folder: 'ocr' }, readBib),
  card: photographCode('id_card', { folder: 'card', num: 0 }, readCard),
  face: photographCode('id_card', { folder: 'face', num: 2 }, readFace),
  /** Scans a pass issued by the region, not the city. A service returns the owner's identity number for the code. */
  async regionalPass() {
    const text = await scan()
    if (!text) return undefined
    return runnerCode('id_card', await recogniseCode(() => getPassInfo(text)))
  },
} satisfies Record<string, Reader>

/** Sends a request about a runner, and shows the servers' message. */
export const showReply = async (send: () => Promise<Reply>) => toast((await send().finally(busy())).msg)

/**
 * Records that staff have served a runner, for example with a race kit. If the reply gets lost, tells staff to do it
 * again: the servers refuse to record anything twice.
 */
export async function recordOnce(send: () => Promise<Reply>) {
  try {
    await showReply(send)
  } catch (error) {
    if (!isReplyLost(error)) throw error
    const content = '没有收到回复，可能已经登记。请再办一次：如果提示已经领取或存取过，就是刚才办好的。'
    await ask({ content, confirmText: '知道了', showCancel: false })
  }
}
