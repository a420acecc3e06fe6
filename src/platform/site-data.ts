/** Keeps its entries as properties of its own, as the browser's storage does. */
const inMemory = (): Storage =>
  Object.create({
    get length() {
      return Object.keys(this).length
    },
    key(index: number) {
      return Object.keys(this)[index] ?? null
    },
    getItem(key: string) {
      return Object.hasOwn(this, key) ? (this as Record<string, string>)[key] : null
    },
    setItem(key: string, text: string) {
      ;(this as Record<string, string>)[key] = text
    },
    removeItem(key: string) {
      delete (this as Record<string, string>)[key]
    },
    clear() {
      for (const key of Object.keys(this)) delete (this as Record<string, string>)[key]
    },
  }) as Storage

/** Some people forbid their browser to keep anything. The app then starts all the same, and forgets when it is closed. */
export let canStore = true

function orInMemory(find: () => Storage) {
  try {
    return find()
  } catch {
    canStore = false
    return inMemory()
  }
}

/** What outlives the app, and what lives as long as its browser tab. */
export const permanentStorage = orInMemory(() => localStorage)
export const tabStorage = orInMemory(() => sessionStorage)
