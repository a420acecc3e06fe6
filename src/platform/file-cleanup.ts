import { withStore } from './database'
import { tabId, removeFile, FILE_ROOT, filesInMemory } from './files'
import { isTextStored } from './storage'

const DAY_MS = 86_400_000

/** The size of all stored files, in bytes. */
export async function sizeOfFiles() {
  const files = await withStore<Blob[]>('files', shelf => shelf.getAll()).catch(() => [])
  return [...files, ...filesInMemory.values()].reduce((sum, { size }) => sum + size, 0)
}

/** Deletes stored files whose path isn't found anywhere in the phone's storage, if `mayGo` allows it. */
export async function deleteUnusedFiles(mayGo: (time: number, tab?: string) => boolean = () => true) {
  const isForgotten = (path: string) => {
    const [folder] = path.slice(FILE_ROOT.length).split('/')
    const [time, tab] = folder.split('-')
    return mayGo(Number(time), tab) && !isTextStored(folder)
  }
  const paths = (await withStore('files', shelf => shelf.getAllKeys()).catch(() => [])).map(String)
  await Promise.all(paths.filter(isForgotten).map(removeFile))
}

const isOld = (time: number) => Date.now() - time > DAY_MS

/** Deletes files that nothing uses any more, if they are older than a day. */
export const deleteOldUnusedFiles = () => deleteUnusedFiles(isOld)

/**
 * Makes room by deleting files that nothing uses any more. Spares those that another tab has stored in the last day, as
 * a form there may still need them.
 */
export const freeFileSpace = () => deleteUnusedFiles((time, tab) => isOld(time) || tab === tabId())
