import { reactive } from 'vue'
import { callPhone } from '@/platform/dialler'
import { ask, toast, type Question } from '@/platform/dialogs'
import { getLocation } from '@/platform/location'
import { vibrate } from '@/platform/system'
import { formatDate, today } from './dates'
import { removeReport, storedReports, type Report } from './field-report-store'
import { signedIn } from './session'
import { openSignIn } from './sign-in'

interface Notice extends Question {
  yes?(): unknown
  no?(): unknown
}

/** Nobody may wait for help that doesn't come: there is one notice, which stays until it is read and changes with the call. */
const shown = reactive<Question>({ content: '' })
let current: Notice | undefined

function tellCaller(notice: Notice) {
  const isOpen = !!current
  current = notice
  const { title, content, confirmText = '知道了', cancelText, danger } = notice
  Object.assign(shown, { title, content, confirmText, cancelText, danger, showCancel: !!cancelText })
  if (title) toast(title)
  vibrate()
  if (!isOpen) void ask(shown).then(answered)
}

function answered(answer?: boolean) {
  const notice = current
  current = undefined
  if (answer) notice?.yes?.()
  else if (answer === false) notice?.no?.()
}

export const HELP_ADVICE = '请马上就近找工作人员，或者拨打120。'

/** Advises whoever can't count on help from the race to call 120. */
export const sendToPhone = (title: string, content: string) =>
  tellCaller({
    title,
    content,
    confirmText: '拨打120',
    cancelText: '知道了',
    danger: true,
    yes: () => callPhone('120'),
  })

/** "09:12", with its day where that isn't today. */
export function clockOf(time: number) {
  const isToday = formatDate(time, 'yyyy-MM-dd') === today()
  return formatDate(time, isToday ? 'hh:mm' : 'M月d日hh:mm')
}

interface State {
  title: string
  content: string
  /** For now nobody from the race will come. */
  isHopeless?: boolean
}

function stateOf({ isTold, isGivenUp, lastNo, failures = 0, fields }: Report): State {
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
  // Servers that have too much to do may go on like this.
  const isHopeless = failures > 1
  return { title, content: `${later}${isHopeless ? HELP_ADVICE : '请先就近找工作人员。'}`, isHopeless }
}

/** Says how a call stands. It can be taken back. */
export function showCall(call: Report, content = stateOf(call).content) {
  const { title } = stateOf(call)
  const back = { cancelText: '撤回SOS', no: () => withdraw(call) }
  const isWaiting = !call.isTold && !signedIn()
  tellCaller({ title, content, ...back, ...(isWaiting && { confirmText: '去登录', yes: openSignIn }) })
}

/** What those who called for help have been told: nobody reads the same twice. */
const told = new Set<string>()

function tell(call: Report) {
  const { title, content, isHopeless } = stateOf(call)
  const mark = [call.id, title, isHopeless, signedIn()].join()
  if (told.has(mark)) return
  told.add(mark)
  if (isHopeless) sendToPhone(title, content)
  else showCall(call)
}

const otherTabs = new BroadcastChannel('calls')
/** Tells who has called how the call stands, once. The tab that sends it need not be the one before its caller. */
export function tellCall(call: Report) {
  tell(call)
  otherTabs.postMessage(call)
}
otherTabs.onmessage = ({ data }: MessageEvent<Report>) => {
  if (current || !document.hidden) tell(data)
}

/** When a call was last taken back (ms): what would still follow it stays away. */
let withdrawnAt = 0
export const isWithdrawnSince = (time: number) => withdrawnAt > time

async function withdraw(report: Report) {
  const isSure = await ask({
    content: '确定不需要救援了吗？',
    confirmText: '不需要了',
    cancelText: '需要救援',
    stays: true,
  })
  if (!isSure) return
  withdrawnAt = Date.now()
  const known = storedReports().find(({ id }) => id === report.id)
  removeReport(report)
  toast(!known || known.isUnanswered ? 'SOS可能已经送达，请告诉工作人员您不需要救援' : 'SOS已撤回', { duration: 4000 })
}

/** So long (ms) an old call waits for its answer: whoever gives none may be unconscious. */
const ANSWER = 60_000

/** Answers whether somebody still needs the help that they called for long ago. */
export const isStillNeeded = (time: number) =>
  new Promise<boolean>(resolve => {
    tellCaller({
      content: `您在${clockOf(time)}发出的SOS还没有送到，还需要救援吗？`,
      confirmText: '需要',
      cancelText: '不需要了',
      yes: () => resolve(true),
      no: () => resolve(false),
    })
    setTimeout(() => resolve(true), ANSWER)
  })

/** So long (ms) the receiver may take to find the phone. */
const SEARCH = 10_000

/** Where the phone is now, if it finds that soon. Whoever needs help is found whatever they have turned off. */
export async function placeNow({ forHelp = true } = {}) {
  const late = new Promise<undefined>(done => setTimeout(done, SEARCH))
  const found = await Promise.race([getLocation({ highAccuracy: true, forHelp }).catch(() => undefined), late])
  // The address of another place would lead helpers there.
  return found && { lng: found.coords.longitude, lat: found.coords.latitude, address: '' }
}
