import { acquireLock, isLocked } from '@/platform/locks'
import { onUnload } from '@/platform/pages'
import { isWorkingOut } from '../entrance'

const RECORDING_LOCK = 'recording'
/** A page that was just closed releases its lock within this time. */
const RELEASE_MS = 5000

/**
 * Marks the calling page as recording while it is open. Returns a function that tells whether it is the only one, in
 * all windows of the browser.
 */
export function useRecording() {
  const held = acquireLock(RECORDING_LOCK)
  onUnload(() => void held.then(release => release?.()))
  const isAlone = held.then(() => true)
  return () => Promise.race([isAlone, new Promise<boolean>(resolve => setTimeout(resolve, RELEASE_MS, false))])
}

/**
 * Whether any window records a workout. The servers can measure only one at a time, so other results that they have to
 * measure wait meanwhile.
 */
export const isRecording = async () => isWorkingOut() || isLocked(RECORDING_LOCK)
