import { ask, toast } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { vibrate } from '@/platform/system'
import { addon } from './api/addon'
import { placeNow } from './call-notice'
import { inBackground } from './failures'
import { take } from './records'
import { session, signedIn } from './session'

const TASK = {
  id: 0,
  /** 0: nothing is arranged. */
  no_status: 0,
  content: '',
  /** 1: calls for help go to them. */
  medical_identity: 0,
}

/** Who is on duty, and the task that they know of. */
interface Watch {
  owner?: number
  match: string
  task: number
  content: string
  isDoctor?: boolean
  /** When they last had the workbench open (ms). */
  since: number
}
const WATCH = 'dutyWatch'

const BEAT = 60_000
/** So long (ms) after they have left the workbench nobody is on duty any more. */
const SHIFT = 12 * 3_600_000

let heardAt = 0
/** The task as this tab has last heard of it. */
let heard = ''

/** So long (ms) after they have touched their phone somebody still looks at it. */
const GLANCE = 30_000
let touchedAt = 0
addEventListener('pointerdown', () => (touchedAt = Date.now()), true)

/**
 * The task in hand, as the workbench or this watch hears of it. Whoever has it before their eyes needs no question; that
 * of a doctor may lie open beside them.
 */
export function hearTask(match: string, record: object, { isSeen = false, since = Date.now() } = {}) {
  heardAt = Date.now()
  const { id, no_status, content, medical_identity } = take(record, TASK)
  const task = Number(no_status) === 1 ? id : 0
  const owner = session.vuex_user.id
  const isDoctor = Number(medical_identity) === 1
  const before = readStorage<Watch>(WATCH)
  const isOther = before?.task !== task
  // Whoever has called for a doctor may have moved on, or somebody else calls, too.
  const isChanged = isOther || (isDoctor && before.content !== content)
  const isNew = before?.owner === owner && before?.match === match && isChanged
  // Behind another tab nobody may see what this one says: there it stays news.
  if (!isNew || !document.hidden) writeStorage(WATCH, { owner, match, task, content, isDoctor, since } satisfies Watch)
  const mark = [match, task, content].join()
  const isKnown = mark === heard || (isSeen && (!isDoctor || Date.now() - touchedAt < GLANCE))
  heard = mark
  if (task && isNew && !isKnown) void tell(isOther ? '新任务' : '任务有变化', { match, task, content, isDoctor })
}

type News = Pick<Watch, 'match' | 'task' | 'content'> & { isDoctor: boolean }

/** A doctor must not miss a call: it stays until it is answered. */
async function tell(title: string, { match: match_id, task: taskId, content, isDoctor }: News) {
  toast(`${title}：${content}`, { duration: 5000 })
  vibrate(1000)
  if (!isDoctor) return
  const again = setInterval(vibrate, 3000, 1000)
  const goes = await ask({ title, content, confirmText: '查看任务', cancelText: '知道了' })
  clearInterval(again)
  if (goes) open('/pages/my/workbench/taskDetail', { taskId, match_id })
}

/** Asks in place of a workbench that is closed: whoever is on duty turns to other pages, too. */
async function askForTask() {
  const watch = readStorage<Watch>(WATCH)
  if (!signedIn() || watch?.owner !== session.vuex_user.id || !watch) return
  if (Date.now() - watch.since > SHIFT) return writeStorage(WATCH, undefined)
  if (Date.now() - heardAt < BEAT) return
  // The nearest doctor is sent; where others are is nobody's business once they have closed the workbench.
  const { lng = '', lat = '' } = (watch.isDoctor && (await placeNow({ forHelp: false }))) || {}
  const { match, since } = watch
  await inBackground(async () =>
    hearTask(match, await addon.homePageInformation<object>({ match_id: match, lng, lat }), { since }),
  )
}
setInterval(askForTask, BEAT / 2)
