import { withStore } from './database'

export const FILE_ROOT = 'file:///kept/'

const mark = () => Math.random().toString(36).slice(2, 8)
/** Tells the files of this browser tab from those of others, also after a reload. */
export const tabMark = () => (window.name ||= mark())

/** What finds no room in the database lives as long as the app runs. */
export const filesInMemory = new Map<string, Blob>()
const addresses = new Map<string, string>()

/** Answers the file's path, by which other pages find it, also after a reload. */
export async function keepFile(file: Blob, name = file instanceof File ? file.name : 'file') {
  const path = `${FILE_ROOT}${Date.now()}-${tabMark()}-${mark()}/${name.replace(/[/?#%\s]/g, '_')}`
  const key = await withStore('files', shelf => shelf.put(file, path)).catch(() => undefined)
  // A private window of WebKit drops a file, and says so by naming no key.
  if (key === undefined) filesInMemory.set(path, file)
  return path
}

/** Takes the path of a kept file, or any address that can be fetched. */
export async function readFile(path: string): Promise<Blob | undefined> {
  if (/^(data|blob|https?):/.test(path)) return (await fetch(path)).blob()
  return (
    filesInMemory.get(path) ??
    (await withStore<Blob | undefined>('files', shelf => shelf.get(path)).catch(() => undefined))
  )
}

/** An address that pictures and players can show; one that is no path of a kept file stays as it is. */
export async function fileAddress(path: string) {
  if (!path.startsWith(FILE_ROOT)) return path
  const file = addresses.has(path) ? undefined : await readFile(path)
  if (file && !addresses.has(path)) addresses.set(path, URL.createObjectURL(file))
  return addresses.get(path) ?? ''
}

export async function removeFile(path: string) {
  URL.revokeObjectURL(addresses.get(path) ?? '')
  addresses.delete(path)
  filesInMemory.delete(path)
  await withStore('files', shelf => shelf.delete(path)).catch(() => {})
}
