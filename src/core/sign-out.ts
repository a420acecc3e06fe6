import { closeLaid, toast } from '@/platform/dialogs'
import { clearFiles } from '@/platform/files'
import { open, pageStack, relaunch } from '@/platform/pages'
import { removeStorage, storageInfo } from '@/platform/storage'
import { HOME, SIGN_IN } from './entrance'
import { setSession } from './session'

/** Removes what the phone keeps, save under some keys. */
export function clearStorageBut(kept: readonly string[]) {
  for (const key of storageInfo().keys) if (!kept.includes(key)) removeStorage(key)
}

/**
 * Ends the use of the app by somebody. It is true before it is said, and the sign-in page follows wherever they are by
 * then: whoever closes the app at once leaves nobody signed in.
 */
export function signOut(words: string, kept: readonly string[] = []) {
  clearStorageBut(kept)
  showSignIn(words)
  void clearFiles()
}

/** The same for somebody who goes back a page: that one begins anew, for what it showed was theirs. */
export function signOutBack(words: string, kept: readonly string[] = []) {
  const below = pageStack.value.at(-2)
  signOut(words, kept)
  if (!below) return
  relaunch(HOME)
  if (!below.route.tab) open(`/${below.route.path}`, below.query)
}

/** The same for somebody who is to come in anew at once: all that the phone keeps of them stays. */
export function signInAnew(words: string) {
  setSession('vuex_token', '')
  setSession('vuex_user', {})
  showSignIn(words)
}

function showSignIn(words: string) {
  // What somebody has opened while the reply was on its way would lie over that page.
  closeLaid()
  relaunch(SIGN_IN)
  toast(words)
}
