import type { Facing } from './camera'
import { createCanvas } from './canvas'
import { busy, toast } from './dialogs'
import { readFile, storeFile } from './files'
import { withoutLocation } from './strip-location'

interface PickOptions {
  kind?: 'picture' | 'video'
  /** How many files the user may pick at most. */
  count?: number
  /** Opens this camera of the phone instead of the album. */
  camera?: Facing
  /** The greatest length of a video. */
  seconds?: number
  /** Whether text or a code on the picture must stay readable: then it is reduced less. */
  sharp?: boolean
}

/**
 * Lets the user pick files from the album, or use the camera. Returns the paths of the stored files: none if the user
 * cancels.
 */
export async function pickFiles(wanted: PickOptions = {}): Promise<string[]> {
  const { kind = 'picture', count = 1, camera } = wanted
  const picked = await chooseFiles(kind, count > 1, camera)
  if (picked.length > count) toast(`最多选择${count}个`)
  // Large photos take seconds. A form that is submitted meanwhile would go out without them.
  return picked.length ? storePicked(picked.slice(0, count), wanted).finally(busy('正在处理')) : []
}

async function storePicked(picked: File[], { kind = 'picture', seconds = Infinity, sharp = false }: PickOptions) {
  const paths: string[] = []
  const unread: File[] = []
  // Handles one file after the other, as a phone doesn't have the memory for many large photos at once.
  for (const file of picked) {
    if (kind === 'video' && (await lengthOf(file)) > seconds + 1) toast(`视频不能超过${seconds}秒`)
    else {
      const taken = kind === 'picture' ? await photoOf(file, sharp) : file
      if (taken) paths.push(await storeFile(await withoutLocation(taken), taken.name))
      else unread.push(file)
    }
  }
  // Most browsers can't open what some phones save. Another photo of the same phone wouldn't help.
  const isHeic = unread.some(({ name, type }) => /hei[cf]/i.test(name + type))
  if (isHeic) toast('浏览器打不开 HEIC 格式的照片。请上传截图，或在相机设置中改用 JPG 格式', { duration: 5000 })
  else if (unread.length) toast(`${unread.length}张图片打不开，请换一张`)
  return paths
}

/** Saves a stored file among the user's own files. A browser saves it as a download. */
export async function saveToAlbum(path: string) {
  const file = await readFile(path)
  if (!file) throw new Error('No such file')
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = path.split('/').at(-1)!
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/**
 * Taps are ignored for this time after the album was opened: they may be the second tap on the button that opens it.
 */
const ALBUM_OPENING_MS = 2000

const chooseFiles = (kind: string, multiple: boolean, camera?: Facing) =>
  new Promise<File[]>(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: kind === 'picture' ? 'image/*' : 'video/*', multiple, hidden: true })
    if (camera) input.capture = camera === 'front' ? 'user' : 'environment'
    const opened = Date.now()
    const answer = () => {
      removeEventListener('pointerdown', tapped, true)
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.onchange = answer
    input.oncancel = answer
    // Older phones don't report that the user has closed the album. There, the next tap on the page shows that it is
    // closed.
    const tapped = () => Date.now() - opened > ALBUM_OPENING_MS && answer()
    if (!('popover' in HTMLElement.prototype)) addEventListener('pointerdown', tapped, true)
    // Some browsers drop the input, and its files, if it isn't in the document.
    document.body.append(input)
    input.click()
  })

/** Formats that every phone can show. Others are converted. */
const COMMON_TYPES = ['image/jpeg', 'image/png', 'image/webp', 'image/gif']

/**
 * Reduces a photo, which has ten times the pixels of a screen, and has to be uploaded over the mobile network. Returns
 * undefined if the browser can't open the file.
 */
async function photoOf(file: File, sharp: boolean): Promise<File | undefined> {
  const [longestSide, quality, small] = sharp ? [1920, 0.85, 500_000] : [1440, 0.78, 250_000]
  const isCommon = COMMON_TYPES.includes(file.type)
  const address = URL.createObjectURL(file)
  try {
    const picture = await loaded(address)
    if (!picture || (isCommon && (file.size < small || file.type === 'image/gif'))) return picture && file
    const { naturalWidth: width, naturalHeight: height } = picture
    const scale = scaleFor(longestSide, width, height)
    const canvas = createCanvas(width * scale, height * scale)
    canvas.pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    // A PNG keeps text sharp and parts transparent. But of a photo, it would be ten times as large as a JPEG.
    const png = file.type === 'image/png' ? await canvas.toFile('image/png') : undefined
    const drawn = png && png.size < small ? png : await canvas.toFile('image/jpeg', quality)
    if (isCommon && drawn.size >= file.size) return file
    const ending = drawn === png ? 'png' : 'jpg'
    return new File([drawn], file.name.replace(/(\.\w+)?$/, `.${ending}`), { type: drawn.type })
  } catch {
    return isCommon ? file : undefined
  } finally {
    URL.revokeObjectURL(address)
  }
}

/**
 * Returns the factor to reduce a picture to this length. The longer side counts as at most twice the other: otherwise,
 * a long screenshot would become too narrow to be read.
 */
export const scaleFor = (longestSide: number, width: number, height: number) =>
  Math.min(1, longestSide / Math.min(Math.max(width, height), 2 * Math.min(width, height)))

const loaded = (address: string) =>
  new Promise<HTMLImageElement | undefined>(resolve => {
    const picture = new Image()
    picture.onload = () => resolve(picture)
    picture.onerror = () => resolve(undefined)
    picture.src = address
  })

/** In seconds; 0 if the browser can't tell. */
const lengthOf = (video: File) =>
  new Promise<number>(resolve => {
    const player = document.createElement('video')
    const answer = () => {
      URL.revokeObjectURL(player.src)
      // A video that a browser has recorded may not tell its length.
      resolve(Number.isFinite(player.duration) ? player.duration : 0)
    }
    player.onloadedmetadata = answer
    player.onerror = answer
    player.src = URL.createObjectURL(video)
  })
