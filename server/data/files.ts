import { randomUUID } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'

/** By file extension: the media types of files that users may upload. None of them can run code in a browser. */
const MEDIA_TYPES: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  heic: 'image/heic',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
}
export const MAX_FILE_BYTES = 100 * 2 ** 20
const MAX_STORED_BYTES = 500 * 2 ** 20

type StoredFile = { type: string; bytes: Uint8Array<ArrayBuffer> }

const read = (file: string) => new Uint8Array(readFileSync(new URL(`../${file}`, import.meta.url)))

/** Videos and songs of the sample data. */
const sampleFiles = new Map<string, StoredFile>([
  ...readdirSync(new URL('../videos', import.meta.url), { recursive: true, encoding: 'utf8' })
    .filter(name => name.endsWith('.mp4'))
    // Windows separates folders with a backslash.
    .map(name => name.replaceAll('\\', '/'))
    .map((name): [string, StoredFile] => [
      `/uploads/${name}`,
      { type: MEDIA_TYPES.mp4!, bytes: read(`videos/${name}`) },
    ]),
  ...readdirSync(new URL('../songs', import.meta.url)).map((name): [string, StoredFile] => [
    `/uploads/songs/${name}`,
    { type: MEDIA_TYPES.mp3!, bytes: read(`songs/${name}`) },
  ]),
])

const uploads = new Map<string, StoredFile>()

/** Uploads are stored in memory. If they take up too much of it, the oldest are deleted. */
export const files = {
  read: (path: string) => sampleFiles.get(path) ?? uploads.get(path),

  /** Stores an upload. Returns its path, or the reason for a refusal. */
  async store(file: File): Promise<{ path: string } | { fault: string }> {
    const extension = Object.keys(MEDIA_TYPES).find(
      name => file.name.toLowerCase().endsWith(`.${name}`) || file.type.startsWith(MEDIA_TYPES[name]!),
    )
    if (!extension) return { fault: '不支持该文件格式' }
    if (file.size > MAX_FILE_BYTES) return { fault: '文件过大' }
    const path = `/uploads/${randomUUID()}.${extension}`
    uploads.set(path, { type: MEDIA_TYPES[extension]!, bytes: new Uint8Array(await file.arrayBuffer()) })
    let held = [...uploads.values()].reduce((sum, { bytes }) => sum + bytes.length, 0)
    for (const [path, { bytes }] of uploads) {
      if (held <= MAX_STORED_BYTES) break
      held -= bytes.length
      uploads.delete(path)
    }
    return { path }
  },
}
