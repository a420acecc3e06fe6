import { addon } from '@/core/api/addon'
import { isDoctorAt } from '@/core/raceday/duty-watch'
import { isExpected } from '@/core/api/failures'
import { DOCTOR_KEY } from '@/core/storage-keys'
import { ask, toast } from '@/platform/dialogs'
import { openPlace } from '@/platform/map-apps'
import { usePage, usePageEvents } from '@/platform/pages'
import { readStorage } from '@/platform/storage'
import { pickAndConfirm } from '@/ui/forms/pickers'
import {
  COMPLETE_TASK,
  GO_TO_POST,
  ASK_FOR_LEAVE,
  pointOf,
  postOf,
  REDO_TASK,
  CHECK_IN,
  type TaskPanelState,
  type DutyTask,
} from './task'

/** The index is sent as `finish_sel`. */
const ASSISTANCE = ['不需要协助', '需要AED协助', '需要医疗站协助', '需要救护车协助']

/** Sent by the panel of a duty task: the page under it then sends the chosen action to the servers. */
export const EXECUTE_EVENT = 'perform'
/** Sent when a doctor completes a task, with the assistance that is needed. */
export const ASSIST_EVENT = 'runnerConfirm'

/**
 * The task whose button was tapped. While the user answers a question about it, the panel may show a more urgent task.
 */
interface TappedTask {
  match: string
  task: DutyTask
}
interface TaskAction extends TappedTask {
  buttonNum: number
}
interface Assistance extends TappedTask {
  finish_sel: number
}

/** Returns the handler for a tap on a task's large button. Where an action can't be undone, it asks first. */
export function useActionButton(panel: TaskPanelState, leave: (query: object) => unknown) {
  const { emit } = usePageEvents()
  let chosen = ASSISTANCE[0]

  const execute = (meant: TappedTask, buttonNum: number) =>
    emit(EXECUTE_EVENT, { ...meant, buttonNum } satisfies TaskAction)

  async function complete(meant: TappedTask) {
    // Only doctors are asked what assistance is needed. The stored role belongs to the race that the workbench shows,
    // so it is only used if the role at this task's race is unknown.
    if (!(isDoctorAt(meant.match) ?? Number(readStorage(DOCTOR_KEY)) === 1))
      return (await ask({ content: '确认完成任务？' })) && execute(meant, COMPLETE_TASK)
    const choice = await pickAndConfirm(ASSISTANCE, '是否需要协助', chosen)
    if (!choice) return
    chosen = choice
    emit(ASSIST_EVENT, { ...meant, finish_sel: ASSISTANCE.indexOf(choice) } satisfies Assistance)
  }

  const actions: Partial<Record<number, (meant: TappedTask) => unknown>> = {
    [GO_TO_POST]: ({ task }) => {
      const point = pointOf(task)
      return point && openPlace(point)
    },
    [CHECK_IN]: meant => execute(meant, CHECK_IN),
    [COMPLETE_TASK]: complete,
    [ASK_FOR_LEAVE]: ({ match, task }) => leave({ match_id: match, point_id: postOf(task)?.id }),
    [REDO_TASK]: async meant => (await ask({ content: '是否重新执行任务？' })) && execute(meant, REDO_TASK),
  }
  return () => {
    const { match, task } = panel
    return task && actions[Number(task.buttonStatus)]?.({ match, task })
  }
}

/** Returns the reply. If the request is refused or the reply gets lost, calls `renew`, as the state may have changed. */
export async function renewIfFailed<Answer>(reply: Promise<Answer>, renew: () => unknown) {
  try {
    return await reply
  } catch (error) {
    if (isExpected(error)) renew()
    throw error
  }
}

/**
 * For this long, further taps are ignored while a request is under way. After that, a tap sends it again, as the first
 * one may hang.
 */
const IGNORE_TAPS_MS = 5000

interface ActionHandlers {
  executed(msg: string, action: TaskAction): unknown
  /** Loads the task again. */
  renew(): unknown
}

/** Sends the actions that the user chooses in the panel to the servers. */
export function useActionSender({ executed, renew }: ActionHandlers) {
  const events = usePageEvents()

  async function execute(action: TaskAction) {
    const { match: match_id, task, buttonNum } = action
    const { id: task_id, status: task_status } = task
    const reply = addon.buttonExecution.reply({ match_id, task_id, task_status, buttonNum })
    const { msg } = await renewIfFailed(reply, renew)
    await executed(msg, action)
  }
  /**
   * Actions whose requests are under way. None may be sent twice: the servers would take the second request as consent
   * to interrupt another current task.
   */
  const actionsUnderWay = new Set<string>()
  events.on<TaskAction>(EXECUTE_EVENT, async action => {
    const name = `${action.task.id} ${action.buttonNum}`
    if (actionsUnderWay.has(name)) return
    actionsUnderWay.add(name)
    const forget = () => actionsUnderWay.delete(name)
    const timer = setTimeout(forget, IGNORE_TAPS_MS)
    await execute(action).finally(() => {
      clearTimeout(timer)
      forget()
    })
  })
  events.on<Assistance>(ASSIST_EVENT, async ({ match, task, finish_sel }) => {
    const reply = addon.helpHandle.reply({ match_id: match, task_id: task.id, finish_sel })
    const { msg } = await renewIfFailed(reply, renew)
    toast(msg)
    renew()
  })
  return { execute }
}

/** Returns the function that opens the leave form, from any page. */
export function useLeaveForm() {
  const { open } = usePage()
  return (query: object) => open('/pages/my/workbench/LeaveApplication', query as Record<string, unknown>)
}
