import { acquireLock, isLocked } from '@/platform/locks'
import { onUnload } from '@/platform/pages'
import { isWorkingOut } from '../session/auth-guard'

const RECORDING_LOCK = 'recording'
/** How long a page that was just closed may take to release its lock. */
const RELEASE_MS = 5000

/**
 * Marks the calling page as recording while it is open. Returns a function that tells whether no other page is
 * recording, in any window of the browser.
 */
export function useRecordingLock() {
  const held = acquireLock(RECORDING_LOCK)
  onUnload(() => void held.then(release => release?.()))
  const isAlone = held.then(() => true)
  return () => Promise.race([isAlone, new Promise<boolean>(resolve => setTimeout(resolve, RELEASE_MS, false))])
}

/**
 * Whether any window records a workout. The results of other workouts that the servers measure wait for its end, as the
 * servers can measure only one at a time.
 */
export const isWorkoutRecording = async () => isWorkingOut() || isLocked(RECORDING_LOCK)
