import { reactive, watch } from 'vue'
import { ask, toast, type Question } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { vibrate } from '@/platform/system'
import { addon } from './api/addon'
import { placeNow } from './call-notice'
import { inBackground, meansEmpty, Refusal } from './failures'
import { readKept, take } from './records'
import { session, signedIn } from './session'

const TASK = {
  id: 0,
  /** 0: nothing is arranged. */
  no_status: 0,
  content: '',
  /** 1: calls for help go to them. */
  medical_identity: 0,
}

/** What somebody on duty knows of the task in hand at one of their races. */
interface Known {
  task: number
  content: string
  isDoctor: boolean
  /** Those that it came between, by their ids: once it is done, one of them is in hand again. */
  earlier?: number[]
}

/** Who is on duty. */
interface Watch {
  owner: number
  /** All of theirs; nothing of those that have not been heard of yet. */
  races: Partial<Record<string, Known | null>>
  /** When they last had the workbench open (ms). */
  since: number
}
const WATCH = 'dutyWatch'

/** So often (ms) a race is asked for. */
const BEAT = 60_000
/** So often (ms) the race of a doctor on call is asked for: whoever calls for one can't wait longer. */
export const CALL_POLL_MS = 12_000
/** So long (ms) after they have left the workbench nobody is on duty any more. */
const SHIFT = 12 * 3_600_000

/** The task of each race as this tab has last heard of it. */
const heard = new Map<string, string>()
/** When each race was last asked for (ms). */
const asked = new Map<string, number>()
/** Those for which no reply has come yet. */
const asking = new Set<string>()
/** Of these the servers say that somebody has no duty there, or none any more. */
const refused = new Set<string>()
/** Each workbench that lies open asks for the race that it shows. */
const benches = new Set<{ match: string }>()

const BLANK: Watch = { owner: 0, races: {}, since: 0 }
/** The watch of whoever uses the app. One that an older app has kept names no `races`. */
function ownWatch() {
  const duty = readKept<Watch>(WATCH, BLANK)
  return duty.owner === session.vuex_user.id ? duty : undefined
}
const keep = (duty: Omit<Watch, 'owner'>) =>
  writeStorage(WATCH, { ...duty, owner: session.vuex_user.id ?? 0 } satisfies Watch)

/** Whether they are a doctor at that race; nothing where nobody has said so yet. */
export const isDoctorAt = (match: string) => ownWatch()?.races[match]?.isDoctor

/** Whether somebody may be called any moment. A phone that is locked, or shows another app, calls nobody. */
export const isOnCall = (match: string) => !!isDoctorAt(match) && !refused.has(match) && !document.hidden

/** Whoever looks at one of their races may be needed at another. */
export function watchRaces(matches: string[]) {
  const { races } = ownWatch() ?? BLANK
  keep({ races: Object.fromEntries(matches.map(id => [id, races[id] ?? null])), since: Date.now() })
  askForTasks()
}

/** Leaves the race that a workbench shows to it, until this is called back. */
export function excludeFromWatch(bench: { match: string }) {
  benches.add(bench)
  return () => void benches.delete(bench)
}

/** A call for help can't wait for a request that hangs: it is made once more, and the first answer counts. */
function soonest<Answer>(ask: () => Promise<Answer>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const second = new Promise<Answer>((resolve, reject) => {
    timer = setTimeout(() => void ask().then(resolve, reject), CALL_POLL_MS)
  })
  return Promise.race([ask(), second]).finally(() => clearTimeout(timer))
}

/** Asks for the task in hand at a race. */
export async function fetchTask(match_id: string, here: { lng: number | ''; lat: number | '' }) {
  asked.set(match_id, Date.now())
  try {
    const ask = () => addon.homePageInformation<object>({ match_id, ...here })
    const task = await (isOnCall(match_id) ? soonest(ask) : ask())
    refused.delete(match_id)
    return task
  } catch (error) {
    if (error instanceof Refusal && !meansEmpty(error)) refused.add(match_id)
    throw error
  }
}

/** So long (ms) after they have touched their phone, or opened the app, somebody still looks at it. */
const GLANCE = 15_000
let touchedAt = Date.now()
addEventListener('pointerdown', () => (touchedAt = Date.now()), true)

/**
 * The task in hand, as the workbench or this watch hears of it. Whoever has it before their eyes needs no question; that
 * of a doctor may lie open beside them.
 */
export function handleTask(match: string, record: object, { isShown = false, isSeen = false } = {}) {
  const { id, no_status, content, medical_identity } = take(record, TASK)
  const task = Number(no_status) === 1 ? id : 0
  const isDoctor = Number(medical_identity) === 1
  const duty = ownWatch() ?? BLANK
  const before = duty.races[match]
  const isOther = before?.task !== task
  // A doctor may be called before anything was heard of that race, and who has called may move on, or not be alone.
  const isNew = isDoctor ? isOther || before.content !== content : !!before && isOther
  const tasks = before ? [...(before.earlier ?? []), before.task] : []
  const at = tasks.indexOf(task)
  const known: Known = { task, content, isDoctor, earlier: at < 0 ? tasks : tasks.slice(0, at) }
  // Behind another tab nobody may see what this one says: there it stays news.
  const races = isNew && document.hidden ? duty.races : { ...duty.races, [match]: known }
  keep({ ...duty, races, ...(isShown && { since: Date.now() }) })
  const mark = [task, content].join()
  // Who comes on duty looks at what there is to do, and who has ended a call at the task that they go back to.
  const isAwaited = isOther && (!before || at >= 0) && Date.now() - touchedAt < GLANCE
  const isKnown = mark === heard.get(match) || (isSeen && (!isDoctor || isAwaited))
  heard.set(match, mark)
  if (!task || !isNew || isKnown) return
  // The workbench turns to that race when it is next seen, but not for what stood there before they came on duty.
  if (before) writeStorage('match_id', match)
  void tell(isOther ? '新任务' : '任务有变化', { match, task, content, isDoctor })
}

type News = Known & { match: string }

/** A doctor must not miss it: the phone buzzes until they have answered. */
async function askDoctor(question: Question) {
  const again = setInterval(vibrate, 3000, 1000)
  const answer = await ask(question)
  clearInterval(again)
  return answer
}

/** What a doctor has not answered yet. */
const unanswered = new Map<News, Question>()
/** A call may change, and to stand by at several races is one matter. */
const isSame = (one: News, other: News) =>
  one.task === other.task || (one.match !== other.match && one.content === other.content)

async function tell(title: string, news: News) {
  const { match: match_id, task: taskId, content, isDoctor } = news
  toast(`${title}：${content}`, { duration: 5000 })
  vibrate(1000)
  if (!isDoctor) return
  for (const [other, question] of unanswered) if (isSame(other, news)) return void (question.content = content)
  const question = reactive({ title, content, confirmText: '查看任务', cancelText: '知道了' })
  unanswered.set(news, question)
  const isWanted = await askDoctor(question)
  unanswered.delete(news)
  if (isWanted) open('/pages/my/workbench/taskDetail', { taskId, match_id })
}

let place: Awaited<ReturnType<typeof placeNow>>
let soughtAt = 0
/** The nearest doctor is sent. Their phone is looked for once a minute, and no call waits until it is found. */
function placeOfDoctor() {
  if (Date.now() - soughtAt >= BEAT) {
    soughtAt = Date.now()
    void placeNow({ forHelp: false }).then(found => (place = found))
  }
  return place
}

/**
 * Asks in place of a workbench that is closed, or that shows another race: whoever is on duty turns to other pages, too,
 * and may be needed at any of their races.
 */
function askForTasks() {
  const duty = ownWatch()
  if (!signedIn() || !duty) return
  const { races, since } = duty
  if (Date.now() - since > SHIFT) return writeStorage(WATCH, undefined)
  const shown = [...benches].map(({ match }) => match)
  const isDue = (match: string) => isOnCall(match) || Date.now() - (asked.get(match) ?? 0) >= BEAT
  const due = Object.keys(races).filter(match => !shown.includes(match) && !asking.has(match) && isDue(match))
  for (const match of due) asking.add(match)
  // Where others are is nobody's business once they have closed the workbench.
  const isCalled = due.some(match => races[match]?.isDoctor)
  const { lng = '', lat = '' } = (isCalled && placeOfDoctor()) || {}
  for (const match of due) {
    const ask = async () => {
      const task = await fetchTask(match, { lng, lat })
      // Their duty may have ended meanwhile.
      if (ownWatch()) handleTask(match, task)
    }
    void inBackground(ask).finally(() => asking.delete(match))
  }
}
setInterval(askForTasks, CALL_POLL_MS)
document.addEventListener('visibilitychange', askForTasks)

/** Another phone may end the session of this one: from then on nothing reaches whoever is on duty, no call for help either. */
function tellLapse() {
  const duty = ownWatch()
  if (signedIn() || !duty || Date.now() - duty.since > SHIFT) return
  vibrate(1000)
  if (!Object.values(duty.races).some(race => race?.isDoctor)) return
  void askDoctor({
    title: '登录已失效',
    content: '现在收不到求助和新任务，请马上重新登录。',
    confirmText: '知道了',
    showCancel: false,
  })
}
watch(() => session.vuex_token, tellLapse)
