import { reactive } from 'vue'
import { callPhone } from '@/platform/dialler'
import { ask, toast, type Question } from '@/platform/dialogs'
import { getLocation } from '@/platform/location'
import { vibrate } from '@/platform/system'
import { formatDate, today } from '../values/dates'
import { removeReport, reportsOfAllUsers, setLatestHelpCall, type FieldReport } from './field-report-store'
import { signedIn } from '../session/session'
import { openSignIn } from '../account/sign-in'

interface Notice extends Question {
  yes?(): unknown
  no?(): unknown
}

/**
 * The only notice about a call for help. It stays until the caller answers it, and is updated when the call's state
 * changes: nobody may wait for help that doesn't come.
 */
const shownNotice = reactive<Question>({ content: '' })
let currentNotice: Notice | undefined

function showNotice(notice: Notice) {
  const isOpen = !!currentNotice
  currentNotice = notice
  const { title, content, confirmText = '知道了', cancelText, danger } = notice
  Object.assign(shownNotice, { title, content, confirmText, cancelText, danger, showCancel: !!cancelText })
  if (title) toast(title)
  vibrate()
  if (!isOpen) void ask(shownNotice).then(handleAnswer)
}

function handleAnswer(answer?: boolean) {
  const notice = currentNotice
  currentNotice = undefined
  if (answer) notice?.yes?.()
  else if (answer === false) notice?.no?.()
}

export const HELP_ADVICE = '请马上就近找工作人员，或者拨打120。'

/** Shows a notice with a button that calls 120, for users who can't count on help from the race. */
export const adviseToCall120 = (title: string, content: string) =>
  showNotice({
    title,
    content,
    confirmText: '拨打120',
    cancelText: '知道了',
    danger: true,
    yes: () => callPhone('120'),
  })

/** Writes a time as "09:12", or with the date if that isn't today: "12月24日09:12". */
export function shortTimeText(time: number) {
  const isToday = formatDate(time, 'yyyy-MM-dd') === today()
  return formatDate(time, isToday ? 'hh:mm' : 'M月d日hh:mm')
}

interface CallState {
  title: string
  content: string
  /** Whether the caller has to look for other help, as nobody from the race will come for now. */
  isHopeless?: boolean
}

function stateOf({ isTold, isGivenUp, lastNo, failures = 0, fields }: FieldReport): CallState {
  if (isTold) return { title: 'SOS已经发出', content: '请留在原地，等待医疗救援。' }
  if (isGivenUp)
    return { title: 'SOS没有送达', content: `比赛已经结束，不会再自动发送。${HELP_ADVICE}`, isHopeless: true }
  const title = 'SOS还没有发出'
  if (!signedIn()) return { title, content: '登录后会自动发送。请先就近找工作人员。' }
  if (lastNo !== undefined)
    return { title: 'SOS没有成功', content: [lastNo, HELP_ADVICE].filter(Boolean).join('。'), isHopeless: true }
  if (!fields.lng)
    return { title, content: `手机没有找到您的位置。请打开定位，找到后会自动发出。${HELP_ADVICE}`, isHopeless: true }
  const later = navigator.onLine ? '现在没有回应，会自动再次发送。' : '现在网络不好，有网络时会自动发送。'
  // After two failures, the servers may be overloaded and go on failing.
  const isHopeless = failures > 1
  return { title, content: `${later}${isHopeless ? HELP_ADVICE : '请先就近找工作人员。'}`, isHopeless }
}

/** Shows the state of a call for help, and lets the caller withdraw it. */
export function showHelpCall(call: FieldReport, content = stateOf(call).content) {
  const { title } = stateOf(call)
  const back = { cancelText: '撤回SOS', no: () => withdraw(call) }
  const isWaiting = !call.isTold && !signedIn()
  showNotice({ title, content, ...back, ...(isWaiting && { confirmText: '去登录', yes: openSignIn }) })
}

/** States of calls for help that were already shown: the caller doesn't see any of them twice. */
const shownStates = new Set<string>()

function showNewState(call: FieldReport) {
  const { title, content, isHopeless } = stateOf(call)
  const mark = [call.id, title, isHopeless, signedIn()].join()
  if (shownStates.has(mark)) return
  shownStates.add(mark)
  if (isHopeless) adviseToCall120(title, content)
  else showHelpCall(call)
}

const otherTabs = new BroadcastChannel('calls')
/**
 * Shows the caller a new state of their call, once. Other tabs do the same, as the caller may be looking at one of
 * them.
 */
export function notifyCaller(call: FieldReport) {
  showNewState(call)
  otherTabs.postMessage(call)
}
otherTabs.onmessage = ({ data }: MessageEvent<FieldReport>) => {
  if (currentNotice || !document.hidden) showNewState(data)
}

async function withdraw(report: FieldReport) {
  const isSure = await ask({
    content: '确定不需要救援了吗？',
    confirmText: '不需要了',
    cancelText: '需要救援',
    stays: true,
  })
  if (!isSure) return
  setLatestHelpCall(undefined)
  const known = reportsOfAllUsers().find(({ id }) => id === report.id)
  removeReport(report)
  toast(!known || known.isUnanswered ? 'SOS可能已经送达，请告诉工作人员您不需要救援' : 'SOS已撤回', { duration: 4000 })
}

/**
 * How long the app waits for the caller's answer. Then it sends the call for help, as the caller may be unconscious.
 */
const ANSWER_TIMEOUT_MS = 60_000

/** Asks the caller whether they still need help. `time` is when they called for it. */
export const askIfStillNeeded = (time: number) =>
  new Promise<boolean>(resolve => {
    showNotice({
      content: `您在${shortTimeText(time)}发出的SOS还没有送到，还需要救援吗？`,
      confirmText: '需要',
      cancelText: '不需要了',
      yes: () => resolve(true),
      no: () => resolve(false),
    })
    setTimeout(() => resolve(true), ANSWER_TIMEOUT_MS)
  })

const LOCATE_TIMEOUT_MS = 10_000

/**
 * Returns where the phone is, or undefined if it isn't located soon. With `forHelp`, the phone is located even if the
 * user has turned that off.
 */
export async function locatePhone({ forHelp = true } = {}) {
  const late = new Promise<undefined>(done => setTimeout(done, LOCATE_TIMEOUT_MS))
  const found = await Promise.race([getLocation({ highAccuracy: true, forHelp }).catch(() => undefined), late])
  // No address is added: it might belong to another place, and lead helpers there.
  return found && { lng: found.coords.longitude, lat: found.coords.latitude, address: '' }
}
