import { watch } from 'vue'
import { deleteUnusedFiles, freeFileSpace } from '@/platform/file-cleanup'
import { readStorage, removeStorage, storageInfo, writeStorage } from '@/platform/storage'
import { unsentChatKeys } from '../chat/chat-history'
import { mayOwnStoredData, movePagesToAccount } from '../session/auth-guard'
import { PAYMENTS_KEY } from '../orders/payments'
import { isRecord } from '../api/records'
import { forgetRun, storedRuns } from '../runs/stored'
import { SESSION_KEY, session } from '../session/session'
import { cartKeys } from '../shop/cart'
import {
  DUTY_WATCH_KEY,
  FITNESS_BODY_KEY,
  FITNESS_TEST_KEY,
  MARATHON_MEASURED_KEY,
  SWITCHES_KEY,
} from '../storage-keys'
import { unsentKeys } from './unsent'

/** Holds the id of the user whose data is stored on this phone. */
const OWNER_KEY = 'owner'
/** Holds the mobile number of the account into which the owner's account is being merged. */
const MERGE_KEY = 'joining'

/** Submissions without a reply. They outlive the session, so that nobody submits twice after signing in again. */
const UNANSWERED_PREFIX = 'unanswered:'

/** Keys of data that the servers still have to receive or confirm. Each row names its user in one of `OWNER_FIELDS`. */
const waitingKeys = () => [
  PAYMENTS_KEY,
  ...unsentKeys(),
  ...storageInfo().keys.filter(key => key.startsWith(UNANSWERED_PREFIX)),
]
const OWNER_FIELDS = ['owner', 'person', 'user_id']

/** Makes `to` the owner of all data that `from` still had to send. Without `to`, deletes that data. */
function reassignWaiting(from: number, to?: number) {
  const whose = (row: unknown) => (isRecord(row) ? OWNER_FIELDS.find(field => row[field] === from) : undefined)
  for (const key of waitingKeys()) {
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

/**
 * Deletes all data that the user still had to send, as their account was deleted: the servers would never accept it.
 */
export function clearUnsentData() {
  storedRuns().forEach(forgetRun)
  reassignWaiting(session.vuex_user.id!)
}

/**
 * Assigns all stored data and the open pages of a merged account to the account that it was merged into. Also renames
 * storage keys that contain the user's id.
 */
export function moveDataToAccount(from: number, to: number) {
  reassignWaiting(from, to)
  movePagesToAccount(from, to)
  const theirs = new RegExp(`^([a-z:]+:)${from}(?!\\d)`)
  for (const key of storageInfo().keys.filter(key => theirs.test(key))) {
    writeStorage(key.replace(theirs, `$1${to}`), readStorage(key))
    removeStorage(key)
  }
  removeStorage(MERGE_KEY)
  if (readStorage(OWNER_KEY) === from) writeStorage(OWNER_KEY, to)
}

/**
 * Remembers that the user's account is about to be merged into the account with this mobile number. If the reply gets
 * lost, the next sign-in with that number shows that it is the same person.
 */
export const expectAccountMerge = (mobile: string) => {
  if (readStorage(OWNER_KEY) === session.vuex_user.id) writeStorage(MERGE_KEY, mobile)
}
const isMergeTarget = () => String(session.vuex_user.mobile) === readStorage(MERGE_KEY)

/**
 * Deletes all stored data except for the given keys and what the servers still have to receive or confirm. Any new key
 * is deleted by default, so none can be forgotten here.
 */
function clearAllBut(...kept: string[]) {
  const stays = new Set([...kept, ...waitingKeys()])
  for (const key of storageInfo().keys) if (!stays.has(key)) removeStorage(key)
}

/**
 * Deletes the user's data and the session from this phone, but not what the servers still have to receive or confirm.
 */
export function clearUserData() {
  clearAllBut()
  void deleteUnusedFiles()
}

/** Whether a storage key is that of data about a race, a fitness test or a duty that isn't over yet. */
const isUnderWay = (key: string) =>
  / \d+\/\d+$/.test(key) || [MARATHON_MEASURED_KEY, FITNESS_TEST_KEY, FITNESS_BODY_KEY, DUTY_WATCH_KEY].includes(key)

/**
 * Clears the cache. Keeps what the servers don't have: carts, unsent messages, settings, and the state of a race,
 * fitness test or duty.
 */
export function clearCache() {
  const underWay = storageInfo().keys.filter(isUnderWay)
  clearAllBut(SESSION_KEY, OWNER_KEY, MERGE_KEY, SWITCHES_KEY, ...cartKeys(), ...unsentChatKeys(), ...underWay)
  void freeFileSpace()
}

/**
 * Deletes the last user's data as soon as another user signs in. If only the session has expired, the same user finds
 * their data again.
 */
export function clearDataOnUserChange() {
  watch(
    [() => session.vuex_user.id, mayOwnStoredData],
    ([id]) => {
      const owner = readStorage<number>(OWNER_KEY)
      if (id === undefined || id === owner) return
      if (owner !== undefined) {
        if (isMergeTarget()) return moveDataToAccount(owner, id)
        if (mayOwnStoredData()) return
        clearAllBut(SESSION_KEY)
        void deleteUnusedFiles()
      }
      writeStorage(OWNER_KEY, id)
    },
    { immediate: true, flush: 'sync' },
  )
}
