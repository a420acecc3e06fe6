import { getFaceInfo, getIdCardInfo, getORCInfo, getPassInfo, resized, uploadImage } from '@/core/ai-service'
import type { Reply } from '@/core/api/client'
import { isLost, Refusal } from '@/core/failures'
import { isThere, take } from '@/core/records'
import { ask, busy, toast } from '@/platform/dialogs'
import { removeFile } from '@/platform/files'
import { pick } from '@/platform/pick'
import { scan } from '@/platform/scanner'
import { recognise } from '@/ui/pictures/take-photo'

/** How staff name the runner who stands before them: by event pass, identity card or bib. */
export interface RunnerCode {
  type: 'dc_code' | 'id_card' | 'number'
  code: string
}
/** Answers nothing when nobody was shown, or nobody recognised. */
type Reader = () => Promise<RunnerCode | undefined>

const named = (type: RunnerCode['type'], code?: string) => (code ? { type, code } : undefined)

const scanned =
  (type: RunnerCode['type']): Reader =>
  async () =>
    named(type, await scan())

const photographed =
  (type: RunnerCode['type'], photo: { folder: 'card' | 'face' | 'ocr'; num?: number }, read: typeof readBib): Reader =>
  async () => {
    const [filePath] = await pick({ camera: 'back', sharp: true })
    if (!filePath) return undefined
    try {
      return named(type, await found(async () => read(await uploadImage({ ...photo, filePath }))))
    } finally {
      // Nobody's card or face stays on the phone of whoever serves them.
      void removeFile(filePath)
    }
  }

/** Says so when nobody is found. */
const found = (read: () => Promise<string>) =>
  recognise(async () => {
    const code = await read()
    if (!code) throw new Refusal()
    return code
  })

const readBib = async (photo: string) => read((await getORCInfo(photo)).data, { content: '' }).content
const readFace = async (photo: string) => read((await getFaceInfo(photo)).data, { card: '' }).card
/** On many photos there is nothing to read. */
const read = <Model extends object>(data: unknown, model: Model) => take(isThere(data) ? data : {}, model)
const readCard = async (photo: string) => (await getIdCardInfo(resized(photo))).frontResult.IDNumber

export const readers = {
  pass: scanned('dc_code'),
  barcode: scanned('number'),
  bib: photographed('number', { folder: 'ocr' }, readBib),
  card: photographed('id_card', { folder: 'card', num: 0 }, readCard),
  face: photographed('id_card', { folder: 'face', num: 2 }, readFace),
  /** The pass of the region, which other offices hand out. */
  async regionalPass() {
    const text = await scan()
    if (!text) return undefined
    return named('id_card', await found(() => getPassInfo(text)))
  },
} satisfies Record<string, Reader>

/** Asks about a runner, or books something for them, and says what the servers say. */
export const showReply = async (send: () => Promise<Reply>) => toast((await send().finally(busy())).msg)

/** The servers refuse to book anything twice. */
export async function bookOnce(send: () => Promise<Reply>) {
  try {
    await showReply(send)
  } catch (error) {
    if (!isLost(error)) throw error
    const content = '没有收到回复，可能已经登记。请再办一次：如果提示已经领取或存取过，就是刚才办好的。'
    await ask({ content, confirmText: '知道了', showCancel: false })
  }
}
