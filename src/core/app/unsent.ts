import { waitingReportCount } from '../raceday/field-report-store'
import { sendReports } from '../raceday/field-reports'
import { FINISHES_KEY, hasUnsentFinishes, sendFinishes } from '../raceday/race-finishes'
import { hasUnsentResults, RESULTS_KEY, sendResults } from '../results'
import { keysOfRuns, storedRuns } from '../runs/stored'
import { sendEndedRuns } from '../runs/unfinished'
import { REPORTS_KEY } from '../storage-keys'

/** The kinds of records that wait on the phone until the servers have them. */
const kinds = [
  { send: sendEndedRuns, isLeft: () => storedRuns().length > 0, keys: keysOfRuns },
  { send: sendResults, isLeft: hasUnsentResults, keys: () => [RESULTS_KEY] },
  { send: sendFinishes, isLeft: hasUnsentFinishes, keys: () => [FINISHES_KEY] },
  { send: sendReports, isLeft: () => waitingReportCount() > 0, keys: () => [REPORTS_KEY] },
]

const MAX_WAIT_MS = 6000

/** Sends all waiting records, and returns after a few seconds at most whether any are left. */
export async function sendUnsent() {
  const waiting = kinds.filter(({ isLeft }) => isLeft())
  const sent = Promise.allSettled(waiting.map(({ send }) => send()))
  if (waiting.length) await Promise.race([sent, new Promise(resolve => setTimeout(resolve, MAX_WAIT_MS))])
  return waiting.some(({ isLeft }) => isLeft())
}

/** Storage keys of all waiting records, also of those of users who aren't signed in now. */
export const unsentKeys = () => kinds.flatMap(({ keys }) => keys())
