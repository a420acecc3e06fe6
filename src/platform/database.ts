const STORE_NAMES = ['storage', 'files'] as const

let connection: Promise<IDBDatabase> | undefined

/** Runs one request on a store of the browser's database. The database holds what is too large for `localStorage`. */
export async function withStore<Result>(
  name: (typeof STORE_NAMES)[number],
  act: (shelf: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await Promise.race([(connection ??= connect()), failIfHanging()]).catch((failure: unknown) => {
    // Forgets the failed connection, so that the next call opens the database again.
    connection = undefined
    throw failure
  })
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(name, 'readwrite')
    const request = act(transaction.objectStore(name))
    // Commits at once: the change is then saved even if the app is closed now.
    transaction.commit?.()
    transaction.oncomplete = () => {
      // Chromium of 2024 and before may end the transaction before the request has its result.
      if (request.readyState === 'done') return resolve(request.result)
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    }
    transaction.onabort = () => reject(transaction.error ?? request.error)
  })
}

/** Fails after 3 seconds, as some databases neither open nor fail. The app then goes on without the database. */
const failIfHanging = () => new Promise<never>((_, reject) => setTimeout(reject, 3000, new Error('The database hangs')))

const connect = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('phone', 1)
    request.onupgradeneeded = () => {
      for (const shelf of STORE_NAMES) request.result.createObjectStore(shelf)
    }
    request.onsuccess = () => {
      // An iPhone may close the database of an app in the background. The next call then opens it again.
      request.result.onclose = () => (connection = undefined)
      resolve(request.result)
    }
    request.onerror = () => reject(request.error)
  })
