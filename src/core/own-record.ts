import { session, signedIn } from './session'
import { fetchUser } from './sign-in'

/**
 * The record of whoever is signed in, for what is sent or drawn in their name: right after a sign-in on a slow network
 * the session has none yet. What a page only shows follows the session by itself.
 */
export async function ownRecord() {
  if (signedIn() && session.vuex_user.id === undefined) await fetchUser()
  return session.vuex_user
}
