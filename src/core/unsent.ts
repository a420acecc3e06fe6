import { REPORTS_KEY, waitingReports } from './field-report-store'
import { sendReports } from './field-reports'
import { FINISHES_KEY, hasFinishes, sendFinishes } from './race-finishes'
import { hasResults, RESULTS_KEY, sendResults } from './results'
import { keysOfRuns, storedRuns } from './runs/stored'
import { sendEndedRuns } from './runs/unfinished'

/** What was done without a network waits on the phone for the servers. Each kind of it is a row here. */
const kinds = [
  { send: sendEndedRuns, isLeft: () => storedRuns().length > 0, keys: keysOfRuns },
  { send: sendResults, isLeft: hasResults, keys: () => [RESULTS_KEY] },
  { send: sendFinishes, isLeft: hasFinishes, keys: () => [FINISHES_KEY] },
  { send: sendReports, isLeft: () => waitingReports() > 0, keys: () => [REPORTS_KEY] },
]

const PATIENCE = 6000

/** Sends what waits, as far as the network takes it in a few seconds, and answers whether any is left. */
export async function sendUnsent() {
  const waiting = kinds.filter(({ isLeft }) => isLeft())
  const sent = Promise.allSettled(waiting.map(({ send }) => send()))
  if (waiting.length) await Promise.race([sent, new Promise(resolve => setTimeout(resolve, PATIENCE))])
  return waiting.some(({ isLeft }) => isLeft())
}

/** Where it waits, also that of people who are not signed in now. */
export const unsentKeys = () => kinds.flatMap(({ keys }) => keys())
