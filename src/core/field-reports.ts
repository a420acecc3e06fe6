import { watch } from 'vue'
import { ask, toast } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { HttpFailure, tryLater } from '@/platform/http'
import { LocationFailure } from '@/platform/location'
import { alone } from '@/platform/locks'
import { open, topPage } from '@/platform/pages'
import { addon } from './api/addon'
import type { Paged, Reply } from './api/client'
import { clockOf, isStillNeeded, isWithdrawnSince, placeNow, showCall, tellCall } from './call-notice'
import { inBackground, isExpected, reasonOf, Refusal, SignInNeeded } from './failures'
import {
  forget,
  isKept,
  keep,
  newId,
  note,
  stored,
  waiting,
  waitingCall,
  type Fields,
  type Kind,
  type Report,
  type ReportFile,
} from './field-report-store'
import { isSameText, lookUp } from './look-up'
import { newest, take, takeList } from './records'
import { session, signedIn } from './session'
import { uploadTo, type FileKind } from './uploads'

interface Way {
  /** What the servers call the film. */
  film?: string
  send(fields: Fields): Promise<Reply>
  /** Looks for the latest like it. Without this it goes again: a call for help is better heard twice than never. */
  find?(fields: Fields): Promise<number | undefined>
  /** Somebody in need waits: its words go before its files, and say in this field when they come late. */
  urgent?: string
  /**
   * No form keeps it: whatever the servers say, it goes again until it arrives, its sender takes it back, a newer one
   * takes its place, or nobody is there any more to hear it.
   */
  isOver?(fields: Fields): Promise<boolean>
}

const blank = { id: 0, publisher_id: 0, player_num: '', vio_content: '' }

/** The latest report of a violation that the user has made in these words. */
export async function findReport({ match_id, per_type, player_num, vio_content }: Fields) {
  const list = Number(per_type) === 3 ? addon.getReportList : addon.violationRecord
  const { data } = await list<Paged<typeof blank>>({ match_id, status: 5, page: 1 })
  const isSame = (known: typeof blank) =>
    (!known.publisher_id || known.publisher_id === session.vuex_user.id) &&
    isSameText(known.player_num, player_num) &&
    isSameText(known.vio_content, vio_content)
  return newest(takeList(data, blank), isSame)?.id
}

async function isRaceOver({ match_id }: Fields) {
  const { game_status } = take(await addon.matchInfo({ match_id }), { game_status: 0 })
  return game_status === 4
}

/** The most urgent first. */
const ways = {
  sos: { urgent: 'address', send: fields => addon.SOS.reply(fields), isOver: isRaceOver },
  emergency: { film: 'video', urgent: 'event_content', send: fields => addon.emergencyAdd.reply(fields) },
  violation: {
    film: 'videos',
    send: fields => addon.playerReport.reply(fields),
    find: findReport,
  },
} satisfies Record<Kind, Way>
const wayOf = ({ kind }: Report): Way => ways[kind]

/** So long (ms) somebody waits for an answer. What takes longer goes on by itself. */
const PATIENCE = 10_000
const patience = () => new Promise<undefined>(done => setTimeout(done, PATIENCE))

/**
 * Sends a report and answers the servers' words. Where none come soon it answers nothing: the report stays on the phone
 * and goes as soon as it can. A "no" and a missing session are thrown, and the form that asked keeps what was typed; who
 * calls for help is told by a notice.
 */
export async function sendReport(kind: Kind, fields: Fields, files: ReportFile[] = []): Promise<string | undefined> {
  const report: Report = { id: newId(), owner: session.vuex_user.id, kind, fields, files }
  const goesOn = !!wayOf(report).isOver
  const page = goesOn ? undefined : topPage()
  if (page) report.form = { path: `/${page.route.path}`, query: page.query, kept: page.kept }
  const isReplaced = (former: Report) => (goesOn ? former.kind === kind : former.id === page?.kept.refused)
  keep(report, isReplaced)
  // From here on it goes by itself: its form is done, also if the app is loaded anew meanwhile.
  if (page) page.kept.sent = true

  const sending = deliver(report)
  try {
    const words = await Promise.race([sending, patience()])
    if (words !== undefined) return words
    if (goesOn) tellCall(report)
    void watchOver(report, sending)
  } catch (error) {
    if (!goesOn && !(error instanceof HttpFailure)) {
      // A form that was brought back for it may be left again.
      if (page?.kept.refused) note(report, { refusal: reasonOf(error) })
      else forget(report)
      if (page?.kept.refused) page.kept.refused = report.id
      delete page?.kept.sent
      throw error
    }
    fail(report, error)
  }
  return undefined
}

/** Nobody waits for it any more: what comes of it is said wherever its sender is. */
async function watchOver(report: Report, sending = deliver(report)) {
  try {
    const words = await sending
    if (words && !wayOf(report).isOver) toast(words)
  } catch (error) {
    fail(report, error)
  }
}

function fail(report: Report, error: unknown) {
  if (!isKept(report)) return
  const { isOver } = wayOf(report)
  const isFault = !isExpected(error) && !(error instanceof LocationFailure)
  if (isFault) reportError(error)
  if (isFault && !isOver) return
  if (error instanceof Refusal && !isOver) {
    if (report.isTold) return forget(report)
    note(report, { refusal: error.message })
    return void offerAgain(report)
  }
  // Whoever signs in sends it again.
  if (!(error instanceof SignInNeeded)) tryLater(sendReports)
  if (!isOver) return
  if (error instanceof HttpFailure) note(report, { failures: (report.failures ?? 0) + 1 })
  if (error instanceof Refusal) {
    note(report, { lastNo: error.message })
    void inBackground(async () => (await isOver(report.fields)) && giveUp(report))
  }
  tellCall(report)
}

/** Unless it has arrived or was taken back meanwhile, its sender must not count on it. */
const giveUp = (report: Report) =>
  inTurn(report, async () => {
    if (!isKept(report)) return
    forget(report)
    tellCall({ ...report, isGivenUp: true })
  })

/** Brings the form back as it was when the report was sent. The report stays until it goes out again from there. */
export async function offerAgain(report: Report) {
  const { id, refusal, form, files } = report
  const content = `有一条上报没有成功：${refusal || '服务器没有接受'}。内容还在手机里，可以修改后重新提交。`
  if (!form) return toast(content)
  if (!(await ask({ title: '上报没有成功', content, confirmText: '去修改', cancelText: '稍后' }))) return
  const page = open(form.path, { ...form.query })
  if (page) Object.assign(page.kept, form.kept, { evidence: { files }, refused: id, sent: false })
}

/** One tab at a time sends a report, and none waits for the film of another. */
const inTurn = <Result>({ id }: Report, run: () => Promise<Result>) => alone(`report ${id}`, run)
const deliver = (report: Report) => inTurn(report, () => send(report.id))

/** The phone has been found after all: the call that waits goes out from there, and one that is out moves there. */
export async function moveCall(fields: Fields, calledAt: number) {
  const isWanted = () => !isWithdrawnSince(calledAt)
  if (!isWanted()) return
  const call = waitingCall()
  if (call && (await inTurn(call, async () => (note(call, { fields }), isKept(call))))) return
  try {
    await untilHeard(() => addon.SOS.reply(fields), isWanted)
  } catch (error) {
    if (error instanceof HttpFailure) tryLater(() => moveCall(fields, calledAt))
    else if (!isExpected(error)) throw error
  }
}

async function send(id: number) {
  const report = stored().find(report => report.id === id)
  if (!report || report.refusal !== undefined) return ''
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  if (report.kind === 'sos' && !report.fields.lng) await locate(report)
  const { film, send, find, urgent, isOver } = wayOf(report)
  const seen = find && (await lookUp(() => find(report.fields)))
  const { before } = report
  // Where nobody can tell, it is better there twice than not at all.
  if (before && seen?.found && seen.found !== before.found) return (forget(report), '上报已送达')

  if (!urgent || report.isTold) {
    await sendFiles(report)
    // Somebody else may use the app by now. Only a call for help is better heard in their name than not at all.
    if (report.owner !== session.vuex_user.id) throw new SignInNeeded()
  }
  const urls = (kind: FileKind) => report.files.flatMap(file => (file.kind === kind && file.url ? [file.url] : []))
  const sent: Fields = film ? { image: urls('picture').join(), [film]: urls('video')[0] ?? '' } : {}
  if (report.isTold && !report.files.some(({ url }) => url)) return (forget(report), '')
  note(report, { isUnanswered: true, before: before ?? seen })
  const post = () => send({ ...report.fields, ...wordsOf(report), ...sent })
  const { msg } = await (find ? post() : untilHeard(post, () => isKept(report)))
  // Taken back meanwhile.
  if (!isKept(report)) return ''

  const left = report.isTold ? [] : report.files.filter(({ url }) => !url)
  if (!urgent || !left.length) forget(report)
  else {
    note(report, { isTold: true, isUnanswered: false, files: left })
    setTimeout(() => void watchOver(report))
  }
  if (isOver) tellCall({ ...report, isTold: true })
  return msg || '上报已送达'
}

/** After so much silence (ms) what may arrive twice is sent once more; the first answer counts. */
const SILENCE = 15_000
function untilHeard<Answer>(post: () => Promise<Answer>, isWanted: () => boolean) {
  let again: ReturnType<typeof setInterval> | undefined
  const answer = new Promise<Answer>((resolve, reject) => {
    const next = () => void (isWanted() && post().then(resolve, reject))
    again = setInterval(next, SILENCE)
    next()
  })
  return answer.finally(() => clearInterval(again))
}

/** Nobody can be sent to a call without a place: it waits until the phone has found one. */
async function locate(report: Report) {
  const place = await placeNow()
  if (!place) throw new LocationFailure(2)
  note(report, { fields: { ...report.fields, ...place } })
}

/** So long (ms) after it was made a report counts as late. */
const LATE = 60_000

/** What comes late says when it was made. Files that follow their words ask for no help of their own. */
function wordsOf({ id, fields, kind, isTold }: Report): Fields {
  const { urgent }: Way = ways[kind]
  if (!urgent) return {}
  const words = fields[urgent] ?? ''
  if (isTold) return { [urgent]: `${words}（补充${clockOf(id)}上报的照片或视频）`, assist_num: '0' }
  return Date.now() - id < LATE ? {} : { [urgent]: `${words}（${clockOf(id)}发出）` }
}

/** So often a file is tried. */
const TRIES = 5

/** A file that the servers refuse, that never gets there or that the phone has lost holds nothing back. */
async function sendFiles(report: Report) {
  for (const file of report.files.filter(({ url, failures = 0 }) => !url && failures < TRIES)) {
    if (!(await readFile(file.path))) continue
    try {
      file.url = (await uploadTo('race', file.kind)(file.path)).url
    } catch (error) {
      if (error instanceof SignInNeeded) throw error
      file.failures = error instanceof Refusal ? TRIES : (file.failures ?? 0) + 1
      if (file.failures < TRIES) throw error
    } finally {
      note(report, { files: report.files })
    }
  }
}

/** After so long (ms) a call may be needed no more: whoever is at home is asked. */
const OLD = 1_800_000
let asked: number | undefined

async function isWanted(report: Report) {
  const { id, kind, neededAt = id } = report
  if (kind !== 'sos' || Date.now() - neededAt < OLD) return true
  // Without a network it can't go, and its runner is told that it waits.
  if (!navigator.onLine) return true
  if (asked === id) return false
  asked = id
  const isNeeded = await isStillNeeded(id)
  asked = undefined
  if (!isNeeded) return (forget(report), false)
  showCall(report, '正在发送，请留在原地。')
  note(report, { neededAt: Date.now(), fields: { ...report.fields, ...(await placeNow()) } })
  return true
}

/** Sends what waits, as far as the network takes it: the most urgent first, and nothing waits long for what is stuck. */
export async function sendReports() {
  if (!signedIn()) return waiting.value.filter(({ kind }) => kind === 'sos').forEach(tellCall)
  const isDue = (report: Report, kind: string) => (report.isTold ? 'violation' : report.kind) === kind
  for (const kind of Object.keys(ways)) {
    const due = waiting.value.filter(report => isDue(report, kind))
    const sending = due.map(async report => (await isWanted(report)) && watchOver(report))
    if (due.length) await Promise.race([Promise.all(sending), patience()])
  }
}

// Also what an earlier start of the app has left.
watch(
  () => session.vuex_token,
  () => void sendReports(),
  { immediate: true },
)
