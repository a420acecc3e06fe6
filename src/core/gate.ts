import { leadToSignIn } from './entrance'
import { signedIn } from './session'

/** Runs the action for somebody who is signed in, and leads a guest to the sign-in. */
export function whenSignedIn(action: () => void) {
  if (signedIn()) action()
  else leadToSignIn()
}
