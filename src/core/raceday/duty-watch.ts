import { reactive, watch } from 'vue'
import { ask, toast, type Question } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { vibrate } from '@/platform/system'
import { addon } from '../api/addon'
import { locatePhone } from './help-call-notice'
import { inBackground, meansEmpty, Refusal } from '../api/failures'
import { parseRecord, readStorageAs } from '../api/records'
import { session, signedIn } from '../session/session'
import { DUTY_RACE_KEY, DUTY_WATCH_KEY } from '../storage-keys'

const BLANK_TASK = {
  id: 0,
  /** 1 if there is a task, 0 if not. */
  no_status: 0,
  content: '',
  /** 1 if the user is a doctor, and so gets the calls for help. */
  medical_identity: 0,
}

/** The user's current task at one of their races, as last loaded. */
interface RaceTask {
  /** Id of the task; 0 if the user has none. */
  task: number
  content: string
  isDoctor: boolean
  /** Ids of earlier tasks that this one may have interrupted. Once it is done, one of them becomes current again. */
  earlier?: number[]
}

/** The races where the user is on duty, with their tasks. Stored on this phone while the user is on duty. */
interface DutyWatch {
  owner: number
  /** By race id: the user's task at each of their races; `null` until the task has been loaded. */
  races: Partial<Record<string, RaceTask | null>>
  /** When the user last had the workbench open (ms). */
  since: number
}

/** How often a race's task is loaded, unless the user is a doctor on call there. */
const POLL_MS = 60_000
/** How often a race's task is loaded for a doctor on call: people who call for help can't wait longer. */
export const CALL_POLL_MS = 12_000
/** Users who have left the workbench for this long are no longer on duty. */
const SHIFT_MS = 12 * 3_600_000

/** By race id: the task that this tab has last loaded. */
const lastLoadedTasks = new Map<string, RaceTask>()
/** By race id: when its task was last requested (ms). */
const lastAskedAt = new Map<string, number>()
/** Ids of the races whose task is being loaded. */
const racesBeingLoaded = new Set<string>()
/** Ids of the races where the user has no duty, or none any more, as the servers say. */
const racesWithoutDuty = new Set<string>()
/** The open workbenches. Each loads the task of its own race. */
const openWorkbenches = new Set<{ match: string }>()

const BLANK_WATCH: DutyWatch = { owner: 0, races: {}, since: 0 }
/**
 * Returns the stored duty of the signed-in user; undefined if they have none. Older versions of the app stored it
 * without `races`.
 */
function ownWatch() {
  const duty = readStorageAs<DutyWatch>(DUTY_WATCH_KEY, BLANK_WATCH)
  return duty.owner === session.vuex_user.id ? duty : undefined
}
const storeWatch = (duty: Omit<DutyWatch, 'owner'>) =>
  writeStorage(DUTY_WATCH_KEY, { ...duty, owner: session.vuex_user.id ?? 0 } satisfies DutyWatch)

/** Whether the user is a doctor at this race; undefined until the user's task there has been loaded. */
export const isDoctorAt = (match: string) => ownWatch()?.races[match]?.isDoctor

/**
 * Whether the user is a doctor whom a call for help can reach at any moment. For that, the app must be on the screen.
 */
export const isOnCall = (match: string) => !!isDoctorAt(match) && !racesWithoutDuty.has(match) && !document.hidden

/**
 * Begins to watch these races for new tasks. A user who looks at one race in the workbench may be needed at another.
 */
export function watchRacesForTasks(matches: string[]) {
  const { races } = ownWatch() ?? BLANK_WATCH
  storeWatch({ races: Object.fromEntries(matches.map(id => [id, races[id] ?? null])), since: Date.now() })
  askForTasks()
}

/**
 * Excludes the race of an open workbench from being watched, as the workbench itself loads the task there. Returns the
 * function that ends the exclusion.
 */
export function excludeFromWatch(bench: { match: string }) {
  openWorkbenches.add(bench)
  return () => void openWorkbenches.delete(bench)
}

/** Sends a request once more if it hangs, and returns the first reply: a call for help can't wait. */
function repeatIfHanging<Answer>(ask: () => Promise<Answer>) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const second = new Promise<Answer>((resolve, reject) => {
    timer = setTimeout(() => void ask().then(resolve, reject), CALL_POLL_MS)
  })
  return Promise.race([ask(), second]).finally(() => clearTimeout(timer))
}

/** Loads the user's current task at a race. */
export async function fetchTask(match_id: string, here: { lng: number | ''; lat: number | '' }) {
  lastAskedAt.set(match_id, Date.now())
  try {
    const ask = () => addon.homePageInformation<object>({ match_id, ...here })
    const task = await (isOnCall(match_id) ? repeatIfHanging(ask) : ask())
    racesWithoutDuty.delete(match_id)
    return task
  } catch (error) {
    if (error instanceof Refusal && !meansEmpty(error)) racesWithoutDuty.add(match_id)
    throw error
  }
}

/** How long users are assumed to look at the phone after they have touched it or started the app. */
const ATTENTION_MS = 15_000
let touchedAt = Date.now()
addEventListener('pointerdown', () => (touchedAt = Date.now()), true)

/** Converts a loaded task. `known` is the one that the user has had at this race so far. */
function toRaceTask(record: object, known?: RaceTask | null): RaceTask {
  const { id, no_status, content, medical_identity } = parseRecord(record, BLANK_TASK)
  const task = Number(no_status) === 1 ? id : 0
  const tasks = known ? [...(known.earlier ?? []), known.task] : []
  // If the user is back at an earlier task, the tasks after it are done.
  const earlier = tasks.includes(task) ? tasks.slice(0, tasks.indexOf(task)) : tasks
  return { task, content, isDoctor: Number(medical_identity) === 1, earlier }
}

/**
 * Returns what is new in a loaded task to a user who knows of the task `known`; undefined if nothing is. More counts as
 * new to doctors than to marshals, as it may be a call for help.
 */
function newsIn({ task, content, isDoctor }: RaceTask, known?: RaceTask | null) {
  // This is the first task on duty. Marshals may have had it before.
  if (!known) return isDoctor ? 'first' : undefined
  // An earlier task becomes current again after a call for help.
  if (known.task !== task) return known.earlier?.includes(task) ? 'earlier' : 'other'
  // The caller may have moved, or others may need help as well.
  return isDoctor && known.content !== content ? 'text' : undefined
}

/**
 * Stores a task that was just loaded, and tells the user if it is new. Marshals who see the task in the workbench
 * (`isSeen`) aren't told. Doctors are told even then, unless they expect the task: their phone may lie open beside them.
 * While the workbench is open (`isBenchOpen`), the user stays on duty.
 */
export function storeAndAnnounceTask(match: string, record: object, { isBenchOpen = false, isSeen = false } = {}) {
  const duty = ownWatch() ?? BLANK_WATCH
  const known = duty.races[match]
  const loaded = toRaceTask(record, known)
  const news = newsIn(loaded, known)
  // While this tab is hidden, the user may not see the message. The task isn't stored, and so stays new.
  const races = news && document.hidden ? duty.races : { ...duty.races, [match]: loaded }
  storeWatch({ ...duty, races, ...(isBenchOpen && { since: Date.now() }) })

  const lastLoaded = lastLoadedTasks.get(match)
  lastLoadedTasks.set(match, loaded)
  if (!news || !loaded.task) return
  if (loaded.isDoctor) {
    // The doctor has already been asked about this task. The question stays open until they are back.
    if (!newsIn(loaded, lastLoaded)) return
    // Doctors who come on duty or have ended a call for help look at the phone to see their task. The phone may be
    // locked by now, though.
    const isExpected = (news === 'first' || news === 'earlier') && Date.now() - touchedAt < ATTENTION_MS
    if (isSeen && isExpected && !document.hidden) return
  } else if (isSeen) return

  // Makes the workbench show this race the next time. The first task loaded at a race doesn't do so: the user may have
  // had it before coming on duty.
  if (known) writeStorage(DUTY_RACE_KEY, match)
  void announceTask(news === 'text' ? '任务有变化' : '新任务', { match, ...loaded })
}

type NewTask = RaceTask & { match: string }

/** Asks a doctor a question, and vibrates until they answer, so that they don't miss it. */
async function askDoctor(question: Question) {
  const again = setInterval(vibrate, 3000, 1000)
  const answer = await ask(question)
  clearInterval(again)
  return answer
}

/** By task: the question that the doctor hasn't answered yet. */
const openQuestions = new Map<NewTask, Question>()
/**
 * Whether two tasks need only one question: they are the same call for help, which has changed, or they have the same
 * text at different races.
 */
const isSameMatter = (one: NewTask, other: NewTask) =>
  one.task === other.task || (one.match !== other.match && one.content === other.content)

async function announceTask(title: string, news: NewTask) {
  const { match: match_id, task: taskId, content, isDoctor } = news
  toast(`${title}：${content}`, { duration: 5000 })
  vibrate(1000)
  if (!isDoctor) return
  for (const [other, question] of openQuestions) if (isSameMatter(other, news)) return void (question.content = content)
  const question = reactive({ title, content, confirmText: '查看任务', cancelText: '知道了' })
  openQuestions.set(news, question)
  const isWanted = await askDoctor(question)
  openQuestions.delete(news)
  if (isWanted) open('/pages/my/workbench/taskDetail', { taskId, match_id })
}

let doctorPlace: Awaited<ReturnType<typeof locatePhone>>
let lastLocatedAt = 0
/**
 * Returns the doctor's last known place, as the nearest doctor is sent to a call for help. The phone is located at most
 * once a minute, and no request waits for that.
 */
function placeOfDoctor() {
  if (Date.now() - lastLocatedAt >= POLL_MS) {
    lastLocatedAt = Date.now()
    void locatePhone({ forHelp: false }).then(found => (doctorPlace = found))
  }
  return doctorPlace
}

/**
 * Loads the tasks of all watched races, except those that an open workbench shows. The user may be on any page, and may
 * be needed at any race.
 */
function askForTasks() {
  const duty = ownWatch()
  if (!signedIn() || !duty) return
  const { races, since } = duty
  if (Date.now() - since > SHIFT_MS) return writeStorage(DUTY_WATCH_KEY, undefined)
  const shown = [...openWorkbenches].map(({ match }) => match)
  const isDue = (match: string) => isOnCall(match) || Date.now() - (lastAskedAt.get(match) ?? 0) >= POLL_MS
  const due = Object.keys(races).filter(match => !shown.includes(match) && !racesBeingLoaded.has(match) && isDue(match))
  for (const match of due) racesBeingLoaded.add(match)
  for (const match of due) {
    // A place is only sent to races where the user is a doctor. Other races get it only while their workbench is open.
    const { lng = '', lat = '' } = (races[match]?.isDoctor && placeOfDoctor()) || {}
    const ask = async () => {
      const task = await fetchTask(match, { lng, lat })
      // The user's duty may have ended meanwhile.
      if (ownWatch()) storeAndAnnounceTask(match, task)
    }
    void inBackground(ask).finally(() => racesBeingLoaded.delete(match))
  }
}
setInterval(askForTasks, CALL_POLL_MS)
document.addEventListener('visibilitychange', () => {
  // Users who are back may have missed a new task, so all tasks are due.
  if (!document.hidden) lastAskedAt.clear()
  askForTasks()
})

/**
 * Warns users on duty when their session ends, as by a sign-in on another phone: no task or call for help reaches them
 * any more.
 */
function warnOfLostSession() {
  const duty = ownWatch()
  if (signedIn() || !duty || Date.now() - duty.since > SHIFT_MS) return
  vibrate(1000)
  if (!Object.values(duty.races).some(race => race?.isDoctor)) return
  void askDoctor({
    title: '登录已失效',
    content: '现在收不到求助和新任务，请马上重新登录。',
    confirmText: '知道了',
    showCancel: false,
  })
}
watch(() => session.vuex_token, warnOfLostSession)
