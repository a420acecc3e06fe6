import { computed, shallowRef } from 'vue'
import { readStorage, watchStorage, writeStorage } from '@/platform/storage'
import type { LookUpResult } from '../api/look-up'
import { readStorageAs } from '../api/records'
import { session } from '../session/session'
import { REPORTS_KEY } from '../storage-keys'
import type { FileKind } from '../content/uploads'

export type ReportFields = Record<string, string | number>

export interface ReportFile {
  kind: FileKind
  path: string
  /** URL of the file at the servers; undefined until it is uploaded. */
  url?: string
  /** Number of failed uploads. */
  failures?: number
}

/** A call for help, an emergency that staff report, or a runner's violation of the rules. */
export type ReportKind = 'sos' | 'emergency' | 'violation'

/**
 * A report from a race day that the servers don't have yet. It is stored, so that no lost network or closed app can
 * lose it.
 */
export interface FieldReport {
  /** When the report was made, in ms. */
  id: number
  owner?: number
  kind: ReportKind
  fields: ReportFields
  files: ReportFile[]
  /** The form in which the user typed the report, and what they typed. */
  form?: { path: string; query: object; kept: object }
  /** Whether the report was sent without getting a reply, so that it is unknown whether it has arrived. */
  isUnanswered?: boolean
  /**
   * The latest similar report that the servers had before this one was sent. If they have a newer one later, this
   * report has arrived.
   */
  before?: LookUpResult<number | undefined> | undefined
  /** Whether the report's text has arrived, so that only its files still have to be sent. */
  isTold?: boolean
  /** Why the servers refused the report. The report is stored until the user corrects it. */
  refusal?: string
  /** Why the servers last refused a call for help, which is sent again nevertheless. */
  lastNo?: string
  /** Number of tries that got no reply, or that busy servers put off. */
  failures?: number
  /** Whether the call for help is no longer sent, as nobody is at the race any more to receive it. */
  isGivenUp?: boolean
  /** When the caller last confirmed that they still need help (ms). */
  neededAt?: number
}

export const reportsOfAllUsers = () => readStorageAs<FieldReport[]>(REPORTS_KEY, [{ fields: {}, files: [] }])

const allReports = shallowRef(reportsOfAllUsers())
watchStorage(REPORTS_KEY, () => (allReports.value = reportsOfAllUsers()))
const ownReports = computed(() => allReports.value.filter(({ owner }) => owner === session.vuex_user.id))

export const reportsToSend = computed(() => ownReports.value.filter(({ refusal }) => refusal === undefined))
/** Number of the user's reports that still have to be sent. */
export const waitingReportCount = () => reportsToSend.value.length
/** The user's reports that the servers refused after the form had closed. */
export const refusedReports = () => ownReports.value.filter(({ refusal }) => refusal !== undefined)
/** A call for help that hasn't arrived yet. */
export const waitingHelpCall = () => reportsToSend.value.find(({ kind }) => kind === 'sos')

const LATEST_CALL_KEY = 'helpCall'
/**
 * Id of the latest call for help, also after it has arrived; undefined once the caller has withdrawn it. Only the place
 * of this call is corrected.
 */
export const latestHelpCall = () => readStorage<number>(LATEST_CALL_KEY)
export const setLatestHelpCall = (id?: number) => writeStorage(LATEST_CALL_KEY, id)

const store = (reports: FieldReport[]) => writeStorage(REPORTS_KEY, reports.length ? reports : undefined)
/** Stores a report, and removes the user's earlier reports that it replaces. */
export const storeReport = (report: FieldReport, isReplaced: (former: FieldReport) => boolean) =>
  store([...reportsOfAllUsers().filter(former => former.owner !== report.owner || !isReplaced(former)), report])
/** Returns the id for a new report: the present time, or a little later if another report already has that id. */
export function newReportId() {
  let id = Date.now()
  while (reportsOfAllUsers().some(report => report.id === id)) id++
  return id
}
export const isReportStored = ({ id }: FieldReport) => reportsOfAllUsers().some(report => report.id === id)
export const removeReport = ({ id }: FieldReport) => store(reportsOfAllUsers().filter(report => report.id !== id))
/** Changes a report. If it was withdrawn meanwhile, it isn't stored again. */
export function updateReport(report: FieldReport, change: Partial<FieldReport>) {
  Object.assign(report, change)
  store(reportsOfAllUsers().map(known => (known.id === report.id ? { ...known, ...change } : known)))
}
