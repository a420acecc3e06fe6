import { leadToSignIn } from './auth-guard'
import { signedIn } from './session'

/** Runs an action if the user is signed in. Otherwise opens the sign-in page. */
export function whenSignedIn(action: () => void) {
  if (signedIn()) action()
  else leadToSignIn()
}
