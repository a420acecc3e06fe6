import { acquireLock, isLocked } from '@/platform/locks'
import { onUnload } from '@/platform/pages'
import { isWorkingOut } from '../entrance'

const RECORDING = 'recording'
/** A page that was just closed lets go within so many ms. */
const PATIENCE = 5000

/** Says, while the calling page is open, that it records. Answers how to ask whether no other does, in any window. */
export function useRecording() {
  const held = acquireLock(RECORDING)
  onUnload(() => void held.then(release => release?.()))
  const isAlone = held.then(() => true)
  return () => Promise.race([isAlone, new Promise<boolean>(resolve => setTimeout(resolve, PATIENCE, false))])
}

/** The servers measure one workout at a time: whatever else they are to measure waits until nobody runs. */
export const isRecording = async () => isWorkingOut() || isLocked(RECORDING)
