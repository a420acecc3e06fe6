import { withStore } from './database'

export const FILE_ROOT = 'file:///kept/'

const randomId = () => Math.random().toString(36).slice(2, 8)
/** The id of this browser tab, which marks its files. It stays the same after a reload. */
export const tabId = () => (window.name ||= randomId())

/** By path: files for which the database has no room. They are lost when the app closes. */
export const filesInMemory = new Map<string, Blob>()
const addressByPath = new Map<string, string>()

/** Stores a file. Returns its path, with which all pages can read it, even after a reload. */
export async function storeFile(file: Blob, name = file instanceof File ? file.name : 'file') {
  const path = `${FILE_ROOT}${Date.now()}-${tabId()}-${randomId()}/${name.replace(/[/?#%\s]/g, '_')}`
  const key = await withStore('files', shelf => shelf.put(file, path)).catch(() => undefined)
  // The database returns no key if it hasn't stored the file, as in a private window of WebKit. The file then stays in
  // memory.
  if (key === undefined) filesInMemory.set(path, file)
  return path
}

/** Reads a file by its path, or loads it from an address. */
export async function readFile(path: string): Promise<Blob | undefined> {
  if (/^(data|blob|https?):/.test(path)) return (await fetch(path)).blob()
  return (
    filesInMemory.get(path) ??
    (await withStore<Blob | undefined>('files', shelf => shelf.get(path)).catch(() => undefined))
  )
}

/**
 * Returns an address with which pictures and players can show a stored file. If `path` is an address already, it is
 * returned as it is.
 */
export async function fileAddress(path: string) {
  if (!path.startsWith(FILE_ROOT)) return path
  const file = addressByPath.has(path) ? undefined : await readFile(path)
  if (file && !addressByPath.has(path)) addressByPath.set(path, URL.createObjectURL(file))
  return addressByPath.get(path) ?? ''
}

export async function removeFile(path: string) {
  URL.revokeObjectURL(addressByPath.get(path) ?? '')
  addressByPath.delete(path)
  filesInMemory.delete(path)
  await withStore('files', shelf => shelf.delete(path)).catch(() => {})
}
