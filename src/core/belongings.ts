import { watch } from 'vue'
import { clearFiles, freeFiles } from '@/platform/file-room'
import { readStorage, removeStorage, storageInfo, writeStorage } from '@/platform/storage'
import { unsentTalks } from './chat-history'
import { mayBeKnown } from './entrance'
import { PAYMENTS_KEY } from './payments'
import { isRecord } from './records'
import { forgetRun, storedRuns } from './runs/stored'
import { SESSION_KEY, session } from './session'
import { cartKeys } from './shop/cart'
import { SWITCHES_KEY } from './shop/switches'
import { unsentKeys } from './unsent'

/** Whose things lie on this phone. */
const OWNER = 'owner'
/** The mobile number of the account that the owner's is about to join. */
const JOINING = 'joining'

/** What was sent and never answered: nobody sends it twice because they had to sign in again. */
const UNANSWERED = 'unanswered:'

/** What waits for the servers, or for their word. Each row says in one of these fields whose it is. */
const waiting = () => [PAYMENTS_KEY, ...unsentKeys(), ...storageInfo().keys.filter(key => key.startsWith(UNANSWERED))]
const WHOSE = ['owner', 'person', 'user_id']

/** Makes what waits for one account another's; without another it goes. */
function passOn(from: number, to?: number) {
  const whose = (row: unknown) => (isRecord(row) ? WHOSE.find(field => row[field] === from) : undefined)
  for (const key of waiting()) {
    const kept = readStorage<unknown>(key)
    const rows = [kept].flat()
    if (!rows.some(whose)) continue
    const left = rows.flatMap(row => {
      const field = whose(row)
      if (!field) return [row]
      return to === undefined ? [] : [{ ...(row as object), [field]: to }]
    })
    writeStorage(key, Array.isArray(kept) && left.length ? left : left[0])
  }
}

/** An account is gone, and nobody could ever send what waits for it. */
export function forgetWaiting() {
  storedRuns().forEach(forgetRun)
  passOn(session.vuex_user.id!)
}

/**
 * Two accounts of one person have become one: all of the first is the other's from now on. Keys name their owner first.
 * Answers whether what lies here was the first one's.
 */
export function handOver(from: number, to: number) {
  passOn(from, to)
  const theirs = new RegExp(`^([a-z:]+:)${from}(?!\\d)`)
  for (const key of storageInfo().keys.filter(key => theirs.test(key))) {
    writeStorage(key.replace(theirs, `$1${to}`), readStorage(key))
    removeStorage(key)
  }
  removeStorage(JOINING)
  const isTheirs = readStorage(OWNER) === from
  if (isTheirs) writeStorage(OWNER, to)
  return isTheirs
}

/** The reply may get lost once the servers have made one account of two: whoever signs in with the number then is them. */
export const expectJoining = (mobile: string) => {
  if (readStorage(OWNER) === session.vuex_user.id) writeStorage(JOINING, mobile)
}
const hasJoined = () => String(session.vuex_user.mobile) === readStorage(JOINING)

/**
 * All that the phone keeps belongs to whoever uses the app and goes with them, unless it is named here: so no new key
 * can be forgotten. What waits stays, for whoever did it.
 */
function clearAllBut(...kept: string[]) {
  const stays = new Set([...kept, ...waiting()])
  for (const key of storageInfo().keys) if (!stays.has(key)) removeStorage(key)
}

/** Removes what the phone keeps of whoever is signed in, the session included. */
export function forgetPerson() {
  clearAllBut()
  void clearFiles()
}

/** How far somebody has got in a race or a fitness test, and who is on duty. */
const UNDER_WAY = / \d+\/\d+$|^(marathonWay|testList|snapinfo|dutyWatch)$/

/** Removes what the app can do without: what servers have, too. They know of no cart, no unsent words, no switches. */
export function clearCache() {
  const underWay = storageInfo().keys.filter(key => UNDER_WAY.test(key))
  clearAllBut(SESSION_KEY, OWNER, JOINING, SWITCHES_KEY, ...cartKeys(), ...unsentTalks(), ...underWay)
  void freeFiles()
}

/** A session may end unasked: what it leaves waits for the same person, and is gone before another finds it. */
export function keepPeopleApart() {
  watch(
    [() => session.vuex_user.id, mayBeKnown],
    ([id]) => {
      const owner = readStorage<number>(OWNER)
      if (id === undefined || id === owner) return
      if (owner !== undefined) {
        if (hasJoined()) return void handOver(owner, id)
        if (mayBeKnown()) return
        clearAllBut(SESSION_KEY)
        void clearFiles()
      }
      writeStorage(OWNER, id)
    },
    { immediate: true, flush: 'sync' },
  )
}
