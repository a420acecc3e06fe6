import { toast } from './dialogs'
import { createEvents } from './events'
import { withStore } from './database'
import { permanentStorage, tabStorage } from './site-data'

/** These grow with a run or a talk, past what the browser's storage takes: they live in its database. */
const GROWING = /^(originalArray:.+|testList|fenwchat:message_.+)$/

/** What lies in the database, as JSON; reading never waits for it. */
const roomy = new Map<string, string>()
const changes = createEvents()
const otherTabs = new BroadcastChannel('storage')

/** Says whether the database holds any values: a start waits for it only then. */
const MARK = 'database'
const mayHold = permanentStorage.length > 0 && permanentStorage.getItem(MARK) !== 'empty'

/** The app starts when this has settled: from then on, every key can be read. A database that hangs is not waited for. */
export const storageReady = mayHold
  ? Promise.race([fetchRoomy().catch(() => {}), new Promise(go => setTimeout(go, 5000))])
  : Promise.resolve(mark('empty'))

function mark(state: 'empty' | 'in use') {
  permanentStorage.removeItem(MARK)
  try {
    permanentStorage.setItem(MARK, state)
  } catch {
    // The storage is full, and without the mark the next start waits.
  }
}

export function readStorage<T>(key: string): T | undefined {
  const text = roomy.get(key) ?? permanentStorage.getItem(key)
  try {
    return text ? (JSON.parse(text) as T) : undefined
  } catch {
    return undefined
  }
}

/** Writes before it returns; a value of undefined removes the key. */
export function writeStorage(key: string, value: unknown) {
  const text = JSON.stringify(value) as string | undefined
  if (text === undefined) return removeStorage(key)
  if (GROWING.test(key) || !writeSmall(key, text)) {
    if (permanentStorage.getItem(MARK) !== 'in use') mark('in use')
    roomy.set(key, text)
    keep(key)
  }
  changes.emit(key, value)
}

export function removeStorage(key: string) {
  permanentStorage.removeItem(key)
  if (roomy.delete(key)) keep(key)
  changes.emit(key)
}

export function clearStorage() {
  for (const key of storageInfo().keys) removeStorage(key)
}

/** The keys in use and their size in KB. */
export function storageInfo() {
  const keys = [...new Set([...Object.keys(permanentStorage), ...roomy.keys()])].filter(key => key !== MARK)
  const texts = keys.map(key => key + (roomy.get(key) ?? permanentStorage.getItem(key)))
  return { keys, size: Math.ceil(new Blob(texts).size / 1024) }
}

/** Whether any value holds this text. */
export const isStored = (text: string) =>
  [...roomy.values(), ...Object.values(permanentStorage), ...Object.values(tabStorage)].some(value =>
    value.includes(text),
  )

/** Hears every write of the key, also those of the app's other browser tabs. Answers how to stop. */
export const watchStorage = (key: string, changed: (value: unknown) => void) => changes.on(key, changed)

/** A full storage keeps what it holds; what finds no room there goes to the database. */
function writeSmall(key: string, text: string) {
  try {
    permanentStorage.setItem(key, text)
  } catch {
    return false
  }
  if (roomy.delete(key)) keep(key)
  return true
}

/** How long (ms) what could not be written waits for another try. */
const REST = 10_000
const waiting = new Set<string>()
const writing = new Map<string, Promise<void>>()
let warned = false

/** Brings the database in step with a key. While one write is under way, only the latest text waits for the next. */
async function keep(key: string) {
  if (waiting.has(key)) return
  waiting.add(key)
  await writing.get(key)
  waiting.delete(key)
  const text = roomy.get(key)
  const former = permanentStorage.getItem(key)
  const write: Promise<unknown> =
    text === undefined
      ? withStore('storage', shelf => shelf.delete(key))
      : withStore('storage', shelf => shelf.put(text, key))
  writing.set(
    key,
    write.then(
      () => {
        // Of what has moved back, the browser's storage tells them itself.
        if (text !== undefined || former === null) otherTabs.postMessage(key)
        // What an older app or a fuller storage has left there is out of date, but better than nothing until they know.
        if (text !== undefined && former !== null)
          setTimeout(() => permanentStorage.getItem(key) === former && permanentStorage.removeItem(key), 1000)
      },
      () => {
        if (!warned) toast('手机存储空间不足，请清理后再试')
        warned = true
        setTimeout(keep, REST, key)
      },
    ),
  )
}
async function fetchRoomy() {
  const [keys, texts] = await Promise.all([
    withStore('storage', shelf => shelf.getAllKeys()),
    withStore<string[]>('storage', shelf => shelf.getAll()),
  ])
  keys.forEach((key, index) => {
    if (!roomy.has(String(key))) roomy.set(String(key), texts[index])
  })
  if (!roomy.size) mark('empty')
}

/** Another tab has written or removed a key in the database. */
async function followRoomy(key: string) {
  const text = await withStore<string | undefined>('storage', shelf => shelf.get(key)).catch(() => roomy.get(key))
  if (text === undefined) roomy.delete(key)
  else roomy.set(key, text)
  changes.emit(key, readStorage(key))
}

addEventListener('storage', ({ key }) => {
  if (!key) return
  // On a full phone it has only moved to the database.
  if (permanentStorage.getItem(key) === null && permanentStorage.getItem(MARK) !== 'empty') return void followRoomy(key)
  roomy.delete(key)
  changes.emit(key, readStorage(key))
})
otherTabs.onmessage = ({ data: key }: MessageEvent<string>) => followRoomy(key)
