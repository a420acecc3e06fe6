const SHELVES = ['storage', 'files'] as const

let opened: Promise<IDBDatabase> | undefined

/** Does one thing on one shelf of the browser's database, which holds what is too large for its storage. */
export async function withStore<Result>(
  name: (typeof SHELVES)[number],
  act: (shelf: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await Promise.race([(opened ??= open()), hanging()]).catch((failure: unknown) => {
    // The next call opens it anew.
    opened = undefined
    throw failure
  })
  return new Promise((resolve, reject) => {
    const transaction = database.transaction(name, 'readwrite')
    const request = act(transaction.objectStore(name))
    // Said early, it holds even if the app is closed now.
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

/** Some databases neither open nor fail. Whoever waits for one goes on without it. */
const hanging = () => new Promise<never>((_, reject) => setTimeout(reject, 3000, new Error('The database hangs')))

const open = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('phone', 1)
    request.onupgradeneeded = () => {
      for (const shelf of SHELVES) request.result.createObjectStore(shelf)
    }
    request.onsuccess = () => {
      // An iPhone may cut the line to an app that lies behind another: the next call then opens a new one.
      request.result.onclose = () => (opened = undefined)
      resolve(request.result)
    }
    request.onerror = () => reject(request.error)
  })
