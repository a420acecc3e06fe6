import { shallowRef, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { readFile } from '@/platform/files'
import { HttpFailure, tryLater } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { addon } from './api/addon'
import type { Paged, Reply } from './api/client'
import { lookUp, Refusal, SignInNeeded } from './failures'
import { takeList } from './records'
import { session, signedIn } from './session'
import { uploadTo, type FileKind } from './uploads'

type Fields = Record<string, string | number>

export interface ReportFile {
  kind: FileKind
  path: string
  /** Where the servers have it. */
  url?: string
}

/** What somebody reports on a race day, on its way to the servers. It outlives its page, a lost network and the app. */
interface Report {
  /** When it was made, in ms. */
  id: number
  owner?: number
  kind: Kind
  fields: Fields
  files: ReportFile[]
  /** It was sent, and nobody knows whether it has arrived. */
  isUnanswered?: boolean
}

interface Way {
  /** What the servers call the film. */
  film?: string
  send(fields: Fields): Promise<Reply>
  /** Whether it is there already. Without this it goes again: a call for help is better heard twice than never. */
  isThere?(fields: Fields): Promise<boolean>
  /** No form keeps it: it waits for a session, too, until a newer one takes its place. */
  formless?: true
}

type Known = Pick<Fields, 'player_num' | 'vio_content'>

/** Whether a violation is there already: a report whose reply got lost is known by its words. */
export async function isReported({ match_id, per_type, player_num, vio_content }: Fields) {
  const list = Number(per_type) === 3 ? addon.getReportList : addon.violationRecord
  const { data } = await list<Paged<Known>>({ match_id, status: 5, page: 1 })
  return takeList(data).some(
    known => plain(known.player_num) === plain(player_num) && plain(known.vio_content) === plain(vio_content),
  )
}
/** Servers tidy up what was typed. */
const plain = (text: string | number) => String(text).trim().toUpperCase()

const ways = {
  emergency: { film: 'video', send: fields => addon.emergencyAdd.reply(fields) },
  sos: { formless: true, send: fields => addon.SOS.reply(fields) },
  violation: {
    film: 'videos',
    send: fields => addon.playerReport.reply(fields),
    isThere: isReported,
  },
} satisfies Record<string, Way>
type Kind = keyof typeof ways

/** Where they are stored. */
export const REPORTS = 'fieldReports'
const stored = () => {
  const list = readStorage<Report[]>(REPORTS)
  return Array.isArray(list) ? list : []
}
const ours = () => stored().filter(({ owner }) => owner === session.vuex_user.id)

const count = shallowRef(0)
/** How many reports wait on this phone for a network. */
export const waitingReports = () => count.value
/** What has arrived last, for whoever was told that it had not. */
export const arrivedReport = shallowRef<Pick<Report, 'kind'>>()

function store(reports: Report[]) {
  writeStorage(REPORTS, reports.length ? reports : undefined)
  count.value = ours().length
}
const keep = (report: Report) =>
  store([...stored().filter(({ id }) => id !== report.id), report].sort((a, b) => a.id - b.id))
const forget = (report: Report) => store(stored().filter(({ id }) => id !== report.id))

/**
 * Sends a report and answers the servers' words. Without a network it answers nothing: the report stays on the phone and
 * goes as soon as it can. A "no" and a missing session are thrown, and the form that asked keeps what was typed.
 */
export async function sendReport(kind: Kind, fields: Fields, files: ReportFile[] = []): Promise<string | undefined> {
  const report: Report = { id: Date.now(), owner: session.vuex_user.id, kind, fields, files }
  const { formless }: Way = ways[kind]
  if (formless)
    ours()
      .filter(former => former.kind === kind)
      .forEach(forget)
  keep(report)
  try {
    return await deliver(report.id)
  } catch (error) {
    if (error instanceof HttpFailure) return void tryLater(sendReports)
    if (!formless || !(error instanceof SignInNeeded)) forget(report)
    throw error
  }
}

/** One tab at a time sends a report, and none waits for the film of another. */
const deliver = (id: number) => (navigator.locks ? navigator.locks.request(`report ${id}`, () => send(id)) : send(id))

async function send(id: number) {
  const report = stored().find(report => report.id === id)
  if (!report) return ''
  if (!navigator.onLine) throw new HttpFailure('request:fail 网络连接失败')
  const { film, send, isThere }: Way = ways[report.kind]
  const seen = report.isUnanswered && isThere && (await lookUp(() => isThere(report.fields)))
  // Where nobody can tell, it is better there twice than not at all.
  if (seen && seen.found) return (forget(report), '上报已送达')
  await sendFiles(report)
  const urls = (kind: FileKind) => report.files.flatMap(file => (file.kind === kind && file.url ? [file.url] : []))
  keep(Object.assign(report, { isUnanswered: true }))
  const sent: Fields = film ? { image: urls('picture').join(), [film]: urls('video')[0] ?? '' } : {}
  const { msg } = await send({ ...report.fields, ...sent })
  forget(report)
  arrivedReport.value = report
  return msg
}

/** A picture that the servers refuse, or that the phone has lost, holds nothing back. */
async function sendFiles(report: Report) {
  for (const file of report.files.filter(({ url }) => !url)) {
    if (!(await readFile(file.path))) continue
    try {
      file.url = (await uploadTo('race', file.kind)(file.path)).url
      keep(report)
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
    }
  }
}

/** Sends what waits, as far as the network takes it. */
export async function sendReports() {
  for (const report of ours()) {
    if (!signedIn()) return
    try {
      const words = await deliver(report.id)
      if (words) toast(words)
    } catch (error) {
      if (error instanceof HttpFailure) return tryLater(sendReports)
      if (error instanceof SignInNeeded) return
      if (!(error instanceof Refusal)) throw error
      forget(report)
      toast(`有一条上报没有成功：${error.message}`)
    }
  }
}

// Also what an earlier start of the app has left.
watch(
  () => [session.vuex_token, session.vuex_user.id],
  () => {
    count.value = ours().length
    void sendReports()
  },
  { immediate: true },
)
