/** A storage in memory. Like that of the browser, it has its entries as properties of its own. */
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

/**
 * Whether the browser may store data. If the user has forbidden it, the app works all the same, but forgets everything
 * when it is closed.
 */
export let canStore = true

function orInMemory(find: () => Storage) {
  try {
    return find()
  } catch {
    canStore = false
    return inMemory()
  }
}

/** Its entries remain after the app is closed. */
export const permanentStorage = orInMemory(() => localStorage)
/** Its entries remain until the browser tab is closed, even after a reload. */
export const tabStorage = orInMemory(() => sessionStorage)
