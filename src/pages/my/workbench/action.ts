import { addon } from '@/core/api/addon'
import { isDoctorAt } from '@/core/duty-watch'
import { isExpected } from '@/core/failures'
import { ask, toast } from '@/platform/dialogs'
import { openPlace } from '@/platform/map-apps'
import { usePage, usePageEvents } from '@/platform/pages'
import { readStorage } from '@/platform/storage'
import { pickSurely } from '@/ui/forms/pickers'
import { COMPLETE, GO, LEAVE, pointOf, postOf, REDO, SIGN_IN, type DutyDesk, type DutyTask } from './task'

/** In the order of `finish_sel`. */
const ASSISTANCE = ['不需要协助', '需要AED协助', '需要医疗站协助', '需要救护车协助']

/** What the panel of a task asks its page for. */
export const EXECUTE_EVENT = 'perform'
export const ASSIST_EVENT = 'runnerConfirm'

/** The task that was tapped: before a question about it is answered, a more urgent one may have taken its place. */
interface Meant {
  match: string
  task: DutyTask
}
interface Deed extends Meant {
  buttonNum: number
}
interface Assistance extends Meant {
  finish_sel: number
}

/** A tap on the large button: what is meant is asked first where it can't be undone. */
export function useAction(desk: DutyDesk, leave: (query: object) => unknown) {
  const { emit } = usePageEvents()
  let chosen = ASSISTANCE[0]

  const execute = (meant: Meant, buttonNum: number) => emit(EXECUTE_EVENT, { ...meant, buttonNum } satisfies Deed)

  async function complete(meant: Meant) {
    // The workbench may show another race, where they are something else.
    if (!(isDoctorAt(meant.match) ?? Number(readStorage('medical_identity')) === 1))
      return (await ask({ content: '确认完成任务？' })) && execute(meant, COMPLETE)
    const choice = await pickSurely(ASSISTANCE, '是否需要协助', chosen)
    if (!choice) return
    chosen = choice
    emit(ASSIST_EVENT, { ...meant, finish_sel: ASSISTANCE.indexOf(choice) } satisfies Assistance)
  }

  const actions: Partial<Record<number, (meant: Meant) => unknown>> = {
    [GO]: ({ task }) => {
      const point = pointOf(task)
      return point && openPlace(point)
    },
    [SIGN_IN]: meant => execute(meant, SIGN_IN),
    [COMPLETE]: complete,
    [LEAVE]: ({ match, task }) => leave({ match_id: match, point_id: postOf(task)?.id }),
    [REDO]: async meant => (await ask({ content: '是否重新执行任务？' })) && execute(meant, REDO),
  }
  return () => {
    const { match, task } = desk
    return task && actions[Number(task.buttonStatus)]?.({ match, task })
  }
}

/**
 * A "no" says that things stand otherwise than shown, and where the reply gets lost, something may have come of it all the
 * same: what is shown is asked for anew.
 */
export async function renewIfFailed<Answer>(reply: Promise<Answer>, renew: () => unknown) {
  try {
    return await reply
  } catch (error) {
    if (isExpected(error)) renew()
    throw error
  }
}

/** So long (ms) a button waits for its answer. Where a request hangs, the next tap may get through. */
const PATIENCE = 5000

interface Outcomes {
  executed(msg: string, deed: Deed): unknown
  /** Asks the servers how the task stands. */
  renew(): unknown
}

/** Does what the panel asks for. What comes of it is the servers' to say. */
export function usePerformer({ executed, renew }: Outcomes) {
  const events = usePageEvents()

  async function execute(deed: Deed) {
    const { match: match_id, task, buttonNum } = deed
    const { id: task_id, status: task_status } = task
    const reply = addon.buttonExecution.reply({ match_id, task_id, task_status, buttonNum })
    const { msg } = await renewIfFailed(reply, renew)
    await executed(msg, deed)
  }
  /** Under way: sent twice, a request tells the servers to break off the task that somebody is at. */
  const deeds = new Set<string>()
  events.on<Deed>(EXECUTE_EVENT, async deed => {
    const name = `${deed.task.id} ${deed.buttonNum}`
    if (deeds.has(name)) return
    deeds.add(name)
    const forget = () => deeds.delete(name)
    const timer = setTimeout(forget, PATIENCE)
    await execute(deed).finally(() => {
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

/** The way to the leave form is the same from everywhere. */
export function useLeave() {
  const { open } = usePage()
  return (query: object) => open('/pages/my/workbench/LeaveApplication', query as Record<string, unknown>)
}
