import { onShelf } from './database'
import { isStored } from './storage'

const ROOT = 'file:///kept/'
const DAY = 86_400_000

/** What finds no room in the database lives as long as the app runs. */
const unkept = new Map<string, Blob>()
const addresses = new Map<string, string>()

/** Answers the file's path, by which other pages find it, also after a reload. */
export async function keepFile(file: Blob, name = file instanceof File ? file.name : 'file') {
  const path = `${ROOT}${Date.now()}-${Math.random().toString(36).slice(2, 8)}/${name.replace(/[/?#%\s]/g, '_')}`
  const key = await onShelf('files', shelf => shelf.put(file, path)).catch(() => undefined)
  // A private window of WebKit drops a file, and says so by naming no key.
  if (key === undefined) unkept.set(path, file)
  return path
}

/** Takes the path of a kept file, or any address that can be fetched. */
export async function readFile(path: string): Promise<Blob | undefined> {
  if (/^(data|blob|https?):/.test(path)) return (await fetch(path)).blob()
  return unkept.get(path) ?? (await onShelf<Blob | undefined>('files', shelf => shelf.get(path)).catch(() => undefined))
}

/** An address that pictures and players can show; one that is no path of a kept file stays as it is. */
export async function fileAddress(path: string) {
  if (!path.startsWith(ROOT)) return path
  const file = addresses.has(path) ? undefined : await readFile(path)
  if (file && !addresses.has(path)) addresses.set(path, URL.createObjectURL(file))
  return addresses.get(path) ?? ''
}

export async function removeFile(path: string) {
  URL.revokeObjectURL(addresses.get(path) ?? '')
  addresses.delete(path)
  unkept.delete(path)
  await onShelf('files', shelf => shelf.delete(path)).catch(() => {})
}

/** What all kept files take, in bytes. */
export async function sizeOfFiles() {
  const files = await onShelf<Blob[]>('files', shelf => shelf.getAll()).catch(() => [])
  return [...files, ...unkept.values()].reduce((sum, { size }) => sum + size, 0)
}

/** Removes files that nothing in the phone's storage names any more. */
export async function clearFiles(isOld: (time: number) => boolean = () => true) {
  const isForgotten = (path: string) => {
    const [folder] = path.slice(ROOT.length).split('/')
    return isOld(parseInt(folder)) && !isStored(folder)
  }
  const paths = (await onShelf('files', shelf => shelf.getAllKeys()).catch(() => [])).map(String)
  await Promise.all(paths.filter(isForgotten).map(removeFile))
}

/** The same for those of earlier days. */
export const sweepFiles = () => clearFiles(time => Date.now() - time > DAY)
