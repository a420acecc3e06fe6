import type { Facing } from './camera'
import { createCanvas } from './canvas'
import { toast } from './dialogs'
import { keepFile, readFile } from './files'
import { withoutPlace } from './place-notes'

interface Wanted {
  kind?: 'picture' | 'video'
  /** The most that may be picked. */
  count?: number
  /** Take one with this camera of the phone; the album stays closed. */
  camera?: Facing
  /** The longest a video may be. */
  seconds?: number
  /** Somebody will read what is on the picture. */
  sharp?: boolean
}

/** Lets the user pick from the album or take a picture. Answers the paths of what was picked: none when cancelled. */
export async function pick(wanted: Wanted = {}): Promise<string[]> {
  const { kind = 'picture', count = 1, camera, seconds = Infinity, sharp = false } = wanted
  const picked = await chooseFiles(kind, count > 1, camera)
  if (picked.length > count) toast(`最多选择${count}个`)
  const paths: string[] = []
  let unread = 0
  // One after the other: a phone has no room for many large photos side by side.
  for (const file of picked.slice(0, count)) {
    if (kind === 'video' && (await lengthOf(file)) > seconds + 1) toast(`视频不能超过${seconds}秒`)
    else {
      const taken = kind === 'picture' ? await photoOf(file, sharp) : file
      if (taken) paths.push(await keepFile(await withoutPlace(taken), taken.name))
      else unread++
    }
  }
  if (unread) toast(`${unread}张图片打不开，请换一张`)
  return paths
}

/** Puts a kept file among the user's own: a browser saves it as a download. */
export async function saveToAlbum(path: string) {
  const file = await readFile(path)
  if (!file) throw new Error('No such file')
  const link = document.createElement('a')
  link.href = URL.createObjectURL(file)
  link.download = path.split('/').at(-1)!
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

/** So long (ms) a phone may take to show its album: a tap until then was meant for what opened it. */
const OPENING = 2000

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
    // Older phones don't tell that somebody has closed the album: there only a tap on the page shows it.
    const tapped = () => Date.now() - opened > OPENING && answer()
    if (!('popover' in HTMLElement.prototype)) addEventListener('pointerdown', tapped, true)
    // Some browsers forget an input that stands in no document.
    document.body.append(input)
    input.click()
  })

/** What every phone shows: of the rest, others would see a blank. */
const COMMON = ['image/jpeg', 'image/png', 'image/webp', 'image/gif']

/**
 * Photos come with ten times the dots that a screen shows, and travel over the phone's network. Answers nothing where the
 * browser can't open the file.
 */
async function photoOf(file: File, sharp: boolean): Promise<File | undefined> {
  const [longestSide, quality, small] = sharp ? [1920, 0.85, 500_000] : [1440, 0.78, 250_000]
  const isCommon = COMMON.includes(file.type)
  const address = URL.createObjectURL(file)
  try {
    const picture = await loaded(address)
    if (!picture || (isCommon && (file.size < small || file.type === 'image/gif'))) return picture && file
    const { naturalWidth: width, naturalHeight: height } = picture
    const scale = Math.min(1, longestSide / Math.max(width, height))
    const canvas = createCanvas(width * scale, height * scale)
    canvas.pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    const [type, ending] =
      file.type === 'image/png' ? (['image/png', 'png'] as const) : (['image/jpeg', 'jpg'] as const)
    const drawn = await canvas.toFile(type, quality)
    if (isCommon && drawn.size >= file.size) return file
    return new File([drawn], file.name.replace(/(\.\w+)?$/, `.${ending}`), { type })
  } catch {
    return isCommon ? file : undefined
  } finally {
    URL.revokeObjectURL(address)
  }
}

const loaded = (address: string) =>
  new Promise<HTMLImageElement | undefined>(resolve => {
    const picture = new Image()
    picture.onload = () => resolve(picture)
    picture.onerror = () => resolve(undefined)
    picture.src = address
  })

/** In seconds; 0 where the browser can't tell. */
const lengthOf = (film: File) =>
  new Promise<number>(resolve => {
    const player = document.createElement('video')
    const answer = () => {
      URL.revokeObjectURL(player.src)
      // What a browser has recorded may not say where it ends.
      resolve(Number.isFinite(player.duration) ? player.duration : 0)
    }
    player.onloadedmetadata = answer
    player.onerror = answer
    player.src = URL.createObjectURL(film)
  })
