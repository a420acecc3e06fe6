import { withStore } from './database'
import { tabMark, removeFile, FILE_ROOT, filesInMemory } from './files'
import { isStored } from './storage'

const DAY = 86_400_000

/** What all kept files take, in bytes. */
export async function sizeOfFiles() {
  const files = await withStore<Blob[]>('files', shelf => shelf.getAll()).catch(() => [])
  return [...files, ...filesInMemory.values()].reduce((sum, { size }) => sum + size, 0)
}

/** Removes files that nothing in the phone's storage names any more. */
export async function clearFiles(mayGo: (time: number, tab?: string) => boolean = () => true) {
  const isForgotten = (path: string) => {
    const [folder] = path.slice(FILE_ROOT.length).split('/')
    const [time, tab] = folder.split('-')
    return mayGo(Number(time), tab) && !isStored(folder)
  }
  const paths = (await withStore('files', shelf => shelf.getAllKeys()).catch(() => [])).map(String)
  await Promise.all(paths.filter(isForgotten).map(removeFile))
}

const isOld = (time: number) => Date.now() - time > DAY

/** The same for those of earlier days. */
export const sweepFiles = () => clearFiles(isOld)

/** The same to make room: a form in another tab may still need what was picked there, and only that tab can tell. */
export const freeFiles = () => clearFiles((time, tab) => isOld(time) || tab === tabMark())
