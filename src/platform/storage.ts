import { toast } from './dialogs'
import { createEvents } from './events'
import { withStore } from './database'
import { permanentStorage, tabStorage } from './site-data'

/**
 * Keys whose values grow with a run or a chat. They can get too large for `localStorage`, so they are stored in the
 * database.
 */
const GROWING_KEYS = /^(originalArray:.+|testList|fenwchat:message_.+)$/

/** By key: the values in the database, as JSON. They are kept in memory, so that reading never has to wait. */
const databaseValues = new Map<string, string>()
const changes = createEvents()
const otherTabs = new BroadcastChannel('storage')

/** The key that tells whether the database has any values. Only then does the app wait for it at the start. */
const DATABASE_STATE_KEY = 'database'
const mayHold = permanentStorage.length > 0 && permanentStorage.getItem(DATABASE_STATE_KEY) !== 'empty'

/** Resolves when every key can be read, or after 5 seconds if the database hangs. The app starts then. */
export const storageReady = mayHold
  ? Promise.race([loadDatabaseValues().catch(() => {}), new Promise(go => setTimeout(go, 5000))])
  : Promise.resolve(noteDatabaseState('empty'))

function noteDatabaseState(state: 'empty' | 'in use') {
  permanentStorage.removeItem(DATABASE_STATE_KEY)
  try {
    permanentStorage.setItem(DATABASE_STATE_KEY, state)
  } catch {
    // The storage is full, so the state isn't stored. The next start then waits for the database, as it may hold
    // values.
  }
}

export function readStorage<T>(key: string): T | undefined {
  const text = databaseValues.get(key) ?? permanentStorage.getItem(key)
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
  if (GROWING_KEYS.test(key) || !writeSmall(key, text)) {
    if (permanentStorage.getItem(DATABASE_STATE_KEY) !== 'in use') noteDatabaseState('in use')
    databaseValues.set(key, text)
    void writeToDatabase(key)
  }
  changes.emit(key, value)
}

export function removeStorage(key: string) {
  permanentStorage.removeItem(key)
  if (databaseValues.delete(key)) void writeToDatabase(key)
  changes.emit(key)
}

export function clearStorage() {
  for (const key of storageInfo().keys) removeStorage(key)
}

/** The keys in use and their size in KB. */
export function storageInfo() {
  const keys = [...new Set([...Object.keys(permanentStorage), ...databaseValues.keys()])].filter(
    key => key !== DATABASE_STATE_KEY,
  )
  const texts = keys.map(key => key + (databaseValues.get(key) ?? permanentStorage.getItem(key)))
  return { keys, size: Math.ceil(new Blob(texts).size / 1024) }
}

/** Whether any stored value contains this text. */
export const isTextStored = (text: string) =>
  [...databaseValues.values(), ...Object.values(permanentStorage), ...Object.values(tabStorage)].some(value =>
    value.includes(text),
  )

/** Calls `changed` whenever the key is written, in this or another tab. Returns the function that ends this. */
export const watchStorage = (key: string, changed: (value: unknown) => void) => changes.on(key, changed)

/**
 * Writes to `localStorage`. Returns false if that is full: the key then keeps its old value there, and the new value
 * has to go to the database.
 */
function writeSmall(key: string, text: string) {
  try {
    permanentStorage.setItem(key, text)
  } catch {
    return false
  }
  if (databaseValues.delete(key)) void writeToDatabase(key)
  return true
}

const RETRY_MS = 10_000
const waitingKeys = new Set<string>()
const writeByKey = new Map<string, Promise<void>>()
let warned = false

/**
 * Writes a key's present value to the database, or deletes it there. If the key is being written already, this first
 * waits for that. While it waits, further calls do nothing, as the latest value will be written anyway.
 */
async function writeToDatabase(key: string) {
  if (waitingKeys.has(key)) return
  waitingKeys.add(key)
  await writeByKey.get(key)
  waitingKeys.delete(key)
  const text = databaseValues.get(key)
  const former = permanentStorage.getItem(key)
  const write: Promise<unknown> =
    text === undefined
      ? withStore('storage', shelf => shelf.delete(key))
      : withStore('storage', shelf => shelf.put(text, key))
  writeByKey.set(
    key,
    write.then(
      () => {
        // Informs the other tabs. If the value has moved back to `localStorage`, the browser itself does this.
        if (text !== undefined || former === null) otherTabs.postMessage(key)
        // `localStorage` may still have an older value. It is removed a second later, as the other tabs use it until
        // they know the new one.
        if (text !== undefined && former !== null)
          setTimeout(() => permanentStorage.getItem(key) === former && permanentStorage.removeItem(key), 1000)
      },
      () => {
        if (!warned) toast('手机存储空间不足，请清理后再试')
        warned = true
        setTimeout(writeToDatabase, RETRY_MS, key)
      },
    ),
  )
}
async function loadDatabaseValues() {
  const [keys, texts] = await Promise.all([
    withStore('storage', shelf => shelf.getAllKeys()),
    withStore<string[]>('storage', shelf => shelf.getAll()),
  ])
  keys.forEach((key, index) => {
    if (!databaseValues.has(String(key))) databaseValues.set(String(key), texts[index])
  })
  if (!databaseValues.size) noteDatabaseState('empty')
}

/** Updates a value after another tab has written or removed it in the database. */
async function reloadFromDatabase(key: string) {
  const text = await withStore<string | undefined>('storage', shelf => shelf.get(key)).catch(() =>
    databaseValues.get(key),
  )
  if (text === undefined) databaseValues.delete(key)
  else databaseValues.set(key, text)
  changes.emit(key, readStorage(key))
}

addEventListener('storage', ({ key }) => {
  if (!key) return
  // The value is no longer in `localStorage`. If that was full, another tab may have moved the value to the database.
  if (permanentStorage.getItem(key) === null && permanentStorage.getItem(DATABASE_STATE_KEY) !== 'empty')
    return void reloadFromDatabase(key)
  databaseValues.delete(key)
  changes.emit(key, readStorage(key))
})
otherTabs.onmessage = ({ data: key }: MessageEvent<string>) => reloadFromDatabase(key)
