import { computed, shallowRef } from 'vue'
import { watchStorage, writeStorage } from '@/platform/storage'
import type { LookUp } from './look-up'
import { readKept } from './records'
import { session } from './session'
import type { FileKind } from './uploads'

export type Fields = Record<string, string | number>

export interface ReportFile {
  kind: FileKind
  path: string
  /** Where the servers have it. */
  url?: string
  /** How often it did not get there. */
  failures?: number
}

/** A call for help, an emergency that staff see, or what a runner did against the rules. */
export type Kind = 'sos' | 'emergency' | 'violation'

/** What somebody reports on a race day, on its way to the servers. It outlives its page, a lost network and the app. */
export interface Report {
  /** When it was made, in ms. */
  id: number
  owner?: number
  kind: Kind
  fields: Fields
  files: ReportFile[]
  /** The form that it was typed into, and what was typed. */
  form?: { path: string; query: object; kept: object }
  /** It was sent, and nobody knows whether it has arrived. */
  isUnanswered?: boolean
  /** The latest report like it that the servers had before it was sent. */
  before?: LookUp<number | undefined> | undefined
  /** Its words have arrived; what is left of its files follows them. */
  isTold?: boolean
  /** The servers' no. It waits for whoever made it. */
  refusal?: string
  /** The servers' last no to what goes on being sent. */
  lastNo?: string
  /** How often it got no answer, or was put off. */
  failures?: number
  /** Nobody is there any more who would hear it. */
  isGivenUp?: boolean
  /** When an old call was last said to be needed still (ms). */
  neededAt?: number
}

/** Where they are stored. */
export const REPORTS_KEY = 'fieldReports'
export const storedReports = () => readKept<Report[]>(REPORTS_KEY, [{ fields: {}, files: [] }])

const all = shallowRef(storedReports())
watchStorage(REPORTS_KEY, () => (all.value = storedReports()))
const ours = computed(() => all.value.filter(({ owner }) => owner === session.vuex_user.id))

export const reportsToSend = computed(() => ours.value.filter(({ refusal }) => refusal === undefined))
/** How many reports wait on this phone for a network. */
export const waitingReports = () => reportsToSend.value.length
/** What the servers have refused after its form had closed. */
export const refusedReports = () => ours.value.filter(({ refusal }) => refusal !== undefined)
/** A call for help that hasn't arrived yet. */
export const waitingCall = () => reportsToSend.value.find(({ kind }) => kind === 'sos')

const store = (reports: Report[]) => writeStorage(REPORTS_KEY, reports.length ? reports : undefined)
/** Keeps a report, in place of those that it makes needless. */
export const storeReport = (report: Report, isReplaced: (former: Report) => boolean) =>
  store([...storedReports().filter(former => former.owner !== report.owner || !isReplaced(former)), report])
/** The present time, for each report its own. */
export function newReportId() {
  let id = Date.now()
  while (storedReports().some(report => report.id === id)) id++
  return id
}
export const isReportStored = ({ id }: Report) => storedReports().some(report => report.id === id)
export const removeReport = ({ id }: Report) => store(storedReports().filter(report => report.id !== id))
/** Changes a report. One that was taken back meanwhile is not stored again. */
export function updateReport(report: Report, change: Partial<Report>) {
  Object.assign(report, change)
  store(storedReports().map(known => (known.id === report.id ? { ...known, ...change } : known)))
}
