import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'

/** Starts the app again on the same phone. */
async function start() {
  vi.resetModules()
  const storage = await import('./storage')
  await storage.storageReady
  return storage
}
/** From now on, `localStorage` is full. */
const fill = () =>
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
const written = () => new Promise(resolve => setTimeout(resolve, 50))

beforeEach(async () => {
  vi.restoreAllMocks()
  ;(await start()).clearStorage()
  await written()
})

test.each(['lifeData', 'originalArray:1', 'fenwchat:message_7'])(
  'returns the value of %s at once and after a restart of the app',
  async key => {
    const { writeStorage, readStorage } = await start()
    const value = { name: '许青禾', track: [[1, 2]] }
    writeStorage(key, value)
    value.track.push([3, 4])
    expect(readStorage(key)).toEqual({ name: '许青禾', track: [[1, 2]] })
    await written()
    const next = await start()
    expect(next.readStorage(key)).toEqual({ name: '许青禾', track: [[1, 2]] })
    next.removeStorage(key)
    await written()
    expect((await start()).readStorage(key)).toBeUndefined()
  },
)

test('stores the last of many quick writes', async () => {
  const { writeStorage } = await start()
  for (let fix = 0; fix < 50; fix++) writeStorage('originalArray:1', fix)
  await written()
  expect((await start()).readStorage('originalArray:1')).toBe(49)
})

test('still reads a value if the browser ends the database transaction too early', async () => {
  const { withStore } = await import('./database')
  const late = { readyState: 'pending' } as IDBRequest<string>
  const read = withStore('storage', () => late)
  await written()
  Object.assign(late, { readyState: 'done', result: '42 km' })
  late.onsuccess?.(new Event('success'))
  expect(await read).toBe('42 km')
})

test('opens the database again after the phone has closed it', async () => {
  const opened = vi.spyOn(indexedDB, 'open')
  const { writeStorage } = await start()
  writeStorage('originalArray:1', 'before')
  await written()
  const database = (opened.mock.results[0].value as IDBOpenDBRequest).result
  database.close()
  database.onclose?.(new Event('close'))
  writeStorage('originalArray:1', 'after')
  await written()
  expect((await start()).readStorage('originalArray:1')).toBe('after')
})

test('returns undefined for a stored value that is not valid JSON, and leaves it unchanged', async () => {
  localStorage.setItem('lifeData', '{"vuex_token":')
  const { readStorage } = await start()
  expect(readStorage('lifeData')).toBeUndefined()
  expect(localStorage.getItem('lifeData')).toBe('{"vuex_token":')
})

test('loses neither stored nor new values when localStorage is full', async () => {
  const { writeStorage, readStorage } = await start()
  writeStorage('lifeData', 'old')
  writeStorage('other', 'kept')
  const setItem = fill()
  writeStorage('lifeData', 'new')
  expect(readStorage('lifeData')).toBe('new')
  await written()
  setItem.mockRestore()
  const next = await start()
  expect([next.readStorage('lifeData'), next.readStorage('other')]).toEqual(['new', 'kept'])
  next.writeStorage('lifeData', 'newer')
  await written()
  expect((await start()).readStorage('lifeData')).toBe('newer')
})

test('informs watchers of a key about every change, also from other tabs', async () => {
  const { writeStorage, removeStorage, watchStorage } = await start()
  const heard: unknown[] = []
  const stop = watchStorage('lifeData', value => heard.push(value))
  writeStorage('lifeData', 1)
  removeStorage('lifeData')
  localStorage.setItem('lifeData', '2')
  dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
  stop()
  writeStorage('lifeData', 3)
  expect(heard).toEqual([1, undefined, 2])
})

test('other tabs never miss a value that moves from a full localStorage to the database', async () => {
  const one = await start()
  // Normally, this tab is informed of a change in `localStorage` first, and then of one in the database. Here, it is
  // never informed of the second.
  vi.stubGlobal('BroadcastChannel', class {})
  const other = await start()
  vi.unstubAllGlobals()
  one.writeStorage('lifeData', 'old')
  const heard: unknown[] = []
  other.watchStorage('lifeData', value => heard.push(value))
  fill()
  one.writeStorage('lifeData', 'new')
  await written()
  localStorage.removeItem('lifeData')
  dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
  await written()
  expect(heard).toEqual(['new'])
})

test('returns the stored keys and their size in KB', async () => {
  const { writeStorage, storageInfo } = await start()
  writeStorage('a', 'x'.repeat(3000))
  writeStorage('originalArray:1', '路'.repeat(1000))
  expect(storageInfo()).toEqual({ keys: ['a', 'originalArray:1'], size: 6 })
})
