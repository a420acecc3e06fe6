import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { HttpFailure, tryLater } from '@/platform/http'
import { LocationFailure } from '@/platform/location'
import { withLock } from '@/platform/locks'
import { open, topPage } from '@/platform/pages'
import { addon } from '../api/addon'
import type { Paged, Reply } from '../api/client'
import {
  HELP_ADVICE,
  shortTimeText,
  askIfStillNeeded,
  locatePhone,
  showHelpCall,
  notifyCaller,
} from './help-call-notice'
import { dataEvenIfRefused, inBackground, isExpected, reasonOf, Refusal, SignInNeeded } from '../api/failures'
import {
  removeReport,
  isReportStored,
  storeReport,
  newReportId,
  updateReport,
  reportsOfAllUsers,
  reportsToSend,
  waitingHelpCall,
  latestHelpCall,
  setLatestHelpCall,
  type ReportFields,
  type ReportKind,
  type FieldReport,
  type ReportFile,
} from './field-report-store'
import { isSameText, lookUp } from '../api/look-up'
import { newest, parseList, parseRecord } from '../api/records'
import { v1 } from '../api/v1'
import { session, signedIn } from '../session/session'
import { uploadTo, type FileKind } from '../content/uploads'

const blank = { id: 0, publisher_id: 0, player_num: '', vio_content: '' }

/** Id of the user's latest report of a violation by the same runner, with the same text. */
export async function findSentReportId({ match_id, per_type, player_num, vio_content }: ReportFields) {
  const list = Number(per_type) === 3 ? addon.getReportList : addon.violationRecord
  const { data } = await list<Paged<typeof blank>>({ match_id, status: 5, page: 1 })
  const isSame = (known: typeof blank) =>
    (!known.publisher_id || known.publisher_id === session.vuex_user.id) &&
    isSameText(known.player_num, player_num) &&
    isSameText(known.vio_content, vio_content)
  return newest(parseList(data, blank), isSame)?.id
}

/** How long the user waits until a report is sent. After that, it is sent in the background. */
const MAX_WAIT_MS = 10_000
const maxWait = () => new Promise<undefined>(done => setTimeout(done, MAX_WAIT_MS))

/**
 * Sends a report and returns the servers' message. If no reply comes soon, returns undefined, and the report is sent in
 * the background. Throws if the servers refuse the report or the session is missing, so that the form stays open. For a
 * call for help, a notice tells the user instead.
 */
export async function sendReport(
  kind: ReportKind,
  fields: ReportFields,
  files: ReportFile[] = [],
): Promise<string | undefined> {
  const report: FieldReport = { id: newReportId(), owner: session.vuex_user.id, kind, fields, files }
  return kind === 'sos' ? callForHelp(report) : submitForm(report)
}

/** Sends a call for help. It replaces the user's earlier one, if that hasn't arrived yet. */
async function callForHelp(call: FieldReport) {
  storeReport(call, ({ kind }) => kind === 'sos')
  setLatestHelpCall(call.id)
  const sending = deliver(call)
  try {
    const words = await Promise.race([sending, maxWait()])
    if (words === undefined) {
      // The call may have been withdrawn meanwhile.
      if (isReportStored(call)) notifyCaller(call)
      void watchOver(call, sending)
    }
    return words
  } catch (error) {
    return void fail(call, error)
  }
}

/** Sends a report from the form on top. */
async function submitForm(report: FieldReport) {
  const page = topPage()
  if (page) report.form = { path: `/${page.route.path}`, query: page.query, kept: page.kept }
  storeReport(report, ({ id }) => id === page?.kept.refused)
  // From now on, the form counts as sent: the report is stored, and is sent even if the app is reloaded now.
  if (page) page.kept.sent = true

  const sending = deliver(report)
  try {
    const words = await Promise.race([sending, maxWait()])
    if (words === undefined) void watchOver(report, sending)
    return words
  } catch (error) {
    if (error instanceof HttpFailure) return void fail(report, error)
    // If the user had reopened the form of a refused report, the report stays stored: they may leave the form again.
    if (page?.kept.refused) {
      updateReport(report, { refusal: reasonOf(error) })
      page.kept.refused = report.id
    } else removeReport(report)
    delete page?.kept.sent
    throw error
  }
}

/** Sends a report in the background. The outcome is shown on whatever page the user is. */
async function watchOver(report: FieldReport, sending = deliver(report)) {
  try {
    const words = await sending
    // A notice has already told the caller that their call for help has arrived.
    if (words && report.kind !== 'sos') toast(words)
  } catch (error) {
    fail(report, error)
  }
}

/** Handles the failure of a report that no form waits for. */
function fail(report: FieldReport, error: unknown) {
  // The report was withdrawn meanwhile.
  if (!isReportStored(report)) return
  if (!isExpected(error) && !(error instanceof LocationFailure)) reportError(error)
  if (report.kind === 'sos') return keepCalling(report, error)
  if (error instanceof HttpFailure) return tryLater(sendReports)
  // Without a session or after a fault of the app, the report waits until all reports are sent again.
  if (!(error instanceof Refusal)) return
  // The text has arrived, and only its late photos or videos were refused.
  if (report.isTold) return removeReport(report)
  updateReport(report, { refusal: error.message })
  void offerToReopenReport(report)
}

/**
 * Sends a call for help again after any failure, even a refusal, until the race is over. Shows the caller the state of
 * their call.
 */
function keepCalling(call: FieldReport, error: unknown) {
  // Without a session, no retry is planned: after the next sign-in, all reports are sent again anyway.
  if (!(error instanceof SignInNeeded)) tryLater(sendReports)
  if (error instanceof HttpFailure) updateReport(call, { failures: (call.failures ?? 0) + 1 })
  if (error instanceof Refusal) {
    updateReport(call, { lastNo: error.message })
    void inBackground(async () => (await isRaceOver(call.fields)) && giveUp(call))
  }
  notifyCaller(call)
}

async function isRaceOver({ match_id }: ReportFields) {
  const { game_status } = parseRecord(await addon.matchInfo({ match_id }), { game_status: 0 })
  return game_status === 4
}

/**
 * Stops trying to send a call for help, and tells the user who made it. Does nothing if the call has arrived or was
 * withdrawn meanwhile.
 */
const giveUp = (report: FieldReport) =>
  inTurn(report, async () => {
    if (!isReportStored(report)) return
    removeReport(report)
    notifyCaller({ ...report, isGivenUp: true })
  })

/** Emergencies whose `assist_num` is at least this need a doctor. */
export const MIN_MEDICAL_HELP = 3

/** Offers to reopen the form of a refused report as it was. The report is kept until it is sent again from there. */
export async function offerToReopenReport(report: FieldReport) {
  const { id, refusal, form, files, fields } = report
  const advice = Number(fields.assist_num) >= MIN_MEDICAL_HELP ? HELP_ADVICE : ''
  const content = `有一条上报没有成功：${refusal || '服务器没有接受'}。${advice}内容还在手机里，可以修改后重新提交。`
  if (!form) return toast(content)
  if (!(await ask({ title: '上报没有成功', content, confirmText: '去修改', cancelText: '稍后' }))) return
  const page = open(form.path, { ...form.query })
  if (page) Object.assign(page.kept, form.kept, { evidence: { files }, refused: id, sent: false })
}

/** Only one tab at a time sends a report. Each report has its own lock, so none waits for another's video. */
const inTurn = <Result>({ id }: FieldReport, run: () => Promise<Result>) => withLock(`report ${id}`, run)
const deliver = (report: FieldReport) => inTurn(report, () => send(report.id))

/**
 * Corrects the place of a call for help once the phone has been located: in the stored call or, if that was already
 * sent, at the servers.
 */
export async function updateHelpCallPlace(fields: ReportFields, callId = latestHelpCall()) {
  const isWanted = () => callId !== undefined && callId === latestHelpCall()
  if (!isWanted()) return
  const call = waitingHelpCall()
  if (call && (await inTurn(call, async () => (updateReport(call, { fields }), isReportStored(call))))) return
  try {
    await untilHeard(() => addon.SOS.reply(fields), isWanted)
  } catch (error) {
    if (error instanceof HttpFailure) tryLater(() => updateHelpCallPlace(fields, callId))
    else if (!isExpected(error)) throw error
  }
}

/** Sends a stored report, and returns the servers' message. It is empty if there is nothing to tell the user. */
async function send(id: number) {
  const report = reportsOfAllUsers().find(report => report.id === id)
  // The report was sent, refused or withdrawn meanwhile.
  if (!report || report.refusal !== undefined) return ''
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  return report.isTold ? sendLateFiles(report) : senders[report.kind](report)
}

/** How each kind of report is sent, the most urgent kind first. */
const senders: Record<ReportKind, (report: FieldReport) => Promise<string>> = {
  sos: sendHelpCall,
  emergency: sendEmergency,
  violation: sendViolation,
}

async function sendHelpCall(call: FieldReport) {
  if (!call.fields.lng) await locate(call)
  const words = await postUrgently(call, () => addon.SOS.reply({ ...call.fields, address: timedText(call, 'address') }))
  // The call was withdrawn meanwhile.
  if (!isReportStored(call)) return ''
  removeReport(call)
  notifyCaller({ ...call, isTold: true })
  return words
}

/** Sends the text of an emergency at once. Files that aren't uploaded yet follow later. */
async function sendEmergency(report: FieldReport) {
  const words = await postUrgently(report, () =>
    addon.emergencyAdd.reply({
      ...report.fields,
      ...urlsOf(report),
      event_content: timedText(report, 'event_content'),
    }),
  )
  const files = report.files.filter(({ url }) => !url)
  if (!files.length) removeReport(report)
  else {
    updateReport(report, { isTold: true, isUnanswered: false, files })
    setTimeout(() => void watchOver(report))
  }
  return words
}

/** Sends the other files of an emergency whose text has arrived. They don't call for help again. */
async function sendLateFiles(report: FieldReport) {
  await uploadFiles(report)
  checkOwner(report)
  const { id, fields, files } = report
  if (!files.some(({ url }) => url)) return (removeReport(report), '')
  const event_content = `${fields.event_content}（补充${shortTimeText(id)}上报的照片或视频）`
  const words = await postUrgently(report, () =>
    addon.emergencyAdd.reply({ ...fields, ...urlsOf(report), event_content, assist_num: '0' }),
  )
  removeReport(report)
  return words
}

/** Sends a violation with its files, but only once: if the reply got lost, looks first whether the servers have it. */
async function sendViolation(report: FieldReport) {
  const seen = await lookUp(() => findSentReportId(report.fields))
  const { before } = report
  // If the servers have a newer report than before, this one has arrived. If that is unknown, it is sent again: twice
  // is better than not at all.
  if (before && seen?.found && seen.found !== before.found) return (removeReport(report), ARRIVED)
  await uploadFiles(report)
  checkOwner(report)
  updateReport(report, { isUnanswered: true, before: before ?? seen })
  const { image, video } = urlsOf(report)
  const { msg } = await addon.playerReport.reply({ ...report.fields, image, videos: video })
  removeReport(report)
  return msg || ARRIVED
}

/** Shown to the user if the servers accept a report without a message. */
const ARRIVED = '上报已送达'

/**
 * Sends an urgent report until a reply comes, and returns the servers' message. The report may arrive twice, which is
 * better than not at all.
 */
async function postUrgently(report: FieldReport, post: () => Promise<Reply>) {
  updateReport(report, { isUnanswered: true })
  const { msg } = await untilHeard(post, () => isReportStored(report))
  return msg || ARRIVED
}

const REPEAT_MS = 15_000
/** Repeats a request until the first reply comes. Only for requests that may safely arrive twice. */
function untilHeard<Answer>(post: () => Promise<Answer>, isWanted: () => boolean) {
  let again: ReturnType<typeof setInterval> | undefined
  const answer = new Promise<Answer>((resolve, reject) => {
    const next = () => void (isWanted() && post().then(resolve, reject))
    again = setInterval(next, REPEAT_MS)
    next()
  })
  return answer.finally(() => clearInterval(again))
}

/** Adds the caller's place to a call for help. Without one it isn't sent, as nobody would know where to go. */
async function locate(report: FieldReport) {
  const place = await locatePhone()
  if (!place) throw new LocationFailure(2)
  updateReport(report, { fields: { ...report.fields, ...place } })
}

const LATE_MS = 60_000

/** Returns the text of an urgent report. If it is sent late, the text says when the report was made. */
function timedText({ id, fields }: FieldReport, field: 'address' | 'event_content') {
  const text = fields[field] ?? ''
  return Date.now() - id < LATE_MS ? text : `${text}（${shortTimeText(id)}发出）`
}

/** Returns the URLs of a report's uploaded pictures, and that of its video. */
function urlsOf({ files }: FieldReport) {
  const urls = (kind: FileKind) => files.flatMap(file => (file.kind === kind && file.url ? [file.url] : []))
  return { image: urls('picture').join(), video: urls('video')[0] ?? '' }
}

const TRIES_PER_FILE = 5

/**
 * Uploads the files of a report. The report is sent without files that the servers refuse, that fail too often, or that
 * the phone has lost.
 */
async function uploadFiles(report: FieldReport) {
  for (const file of report.files.filter(({ url, failures = 0 }) => !url && failures < TRIES_PER_FILE)) {
    if (!(await readFile(file.path))) continue
    try {
      file.url = (await uploadTo('race', file.kind)(file.path)).url
    } catch (error) {
      if (error instanceof SignInNeeded) throw error
      // Throws if there is no connection. Then this failure doesn't count, as the file may be fine.
      if (error instanceof HttpFailure) await dataEvenIfRefused(v1.homeIndex())
      file.failures = error instanceof Refusal ? TRIES_PER_FILE : (file.failures ?? 0) + 1
      if (file.failures < TRIES_PER_FILE) throw error
    } finally {
      updateReport(report, { files: report.files })
    }
  }
}

/** Throws if another user is signed in by now. Only urgent texts are sent in that user's name: better than not at all. */
function checkOwner({ owner }: FieldReport) {
  if (owner !== session.vuex_user.id) throw new SignInNeeded()
}

/** After this time, the caller may be safe at home, and is asked whether they still need help. */
const OLD_CALL_MS = 1_800_000
let askedCallId: number | undefined

async function isWanted(report: FieldReport) {
  const { id, kind, neededAt = id } = report
  if (kind !== 'sos' || Date.now() - neededAt < OLD_CALL_MS) return true
  // Offline, the caller isn't asked: the call can't be sent anyway, and another notice says that it waits.
  if (!navigator.onLine) return true
  if (askedCallId === id) return false
  askedCallId = id
  const isNeeded = await askIfStillNeeded(id)
  askedCallId = undefined
  if (!isNeeded) return (removeReport(report), false)
  showHelpCall(report, '正在发送，请留在原地。')
  updateReport(report, { neededAt: Date.now(), fields: { ...report.fields, ...(await locatePhone()) } })
  return true
}

/**
 * Sends all waiting reports, the most urgent first. A report that hangs delays the less urgent ones only for seconds.
 */
export async function sendReports() {
  if (!signedIn()) return reportsToSend.value.filter(({ kind }) => kind === 'sos').forEach(notifyCaller)
  const isDue = (report: FieldReport, kind: string) => (report.isTold ? 'violation' : report.kind) === kind
  for (const kind of Object.keys(senders)) {
    const due = reportsToSend.value.filter(report => isDue(report, kind))
    const sending = due.map(async report => (await isWanted(report)) && watchOver(report))
    if (due.length) await Promise.race([Promise.all(sending), maxWait()])
  }
}

// Sends waiting reports after each sign-in, and at the start of the app.
watch(
  () => session.vuex_token,
  () => void sendReports(),
  { immediate: true },
)
