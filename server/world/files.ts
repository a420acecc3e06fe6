import { randomUUID } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'

/** What people may send, and as what it comes back: nothing that a browser would run. */
const TYPES: Record<string, string> = {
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
const ROOM = 500 * 2 ** 20

type Kept = { type: string; bytes: Uint8Array<ArrayBuffer> }

const read = (file: string) => new Uint8Array(readFileSync(new URL(`../${file}`, import.meta.url)))

/** Films and songs of the sample data. */
const samples = new Map<string, Kept>([
  ...readdirSync(new URL('../films', import.meta.url), { recursive: true, encoding: 'utf8' })
    .filter(name => name.endsWith('.mp4'))
    // Windows parts folders by a backslash.
    .map(name => name.replaceAll('\\', '/'))
    .map((name): [string, Kept] => [`/uploads/${name}`, { type: TYPES.mp4!, bytes: read(`films/${name}`) }]),
  ...readdirSync(new URL('../songs', import.meta.url)).map((name): [string, Kept] => [
    `/uploads/songs/${name}`,
    { type: TYPES.mp3!, bytes: read(`songs/${name}`) },
  ]),
])

const kept = new Map<string, Kept>()

/** Uploads live in memory; the oldest make room for the newest. */
export const files = {
  read: (path: string) => samples.get(path) ?? kept.get(path),

  /** The path under which the file comes back, or why it can't be kept. */
  async keep(file: File): Promise<{ path: string } | { fault: string }> {
    const extension = Object.keys(TYPES).find(
      name => file.name.toLowerCase().endsWith(`.${name}`) || file.type.startsWith(TYPES[name]!),
    )
    if (!extension) return { fault: '不支持该文件格式' }
    if (file.size > MAX_FILE_BYTES) return { fault: '文件过大' }
    const path = `/uploads/${randomUUID()}.${extension}`
    kept.set(path, { type: TYPES[extension]!, bytes: new Uint8Array(await file.arrayBuffer()) })
    let held = [...kept.values()].reduce((sum, { bytes }) => sum + bytes.length, 0)
    for (const [path, { bytes }] of kept) {
      if (held <= ROOM) break
      held -= bytes.length
      kept.delete(path)
    }
    return { path }
  },
}
