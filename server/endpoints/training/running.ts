import { endpoints, refuse, say } from '../../api'
import { dateText, inDays, PAST_WEEK_DAYS } from '../../data/dates'
import { entriesOf } from '../../data/events/entries'
import { eventOf } from '../../data/events/events'
import { nextMarathon, quit, marathonEntryOf, stageOf, startOf, type Stage } from '../../data/events/marathon'
import { addWalk, stepsOf } from '../../data/events/online-runs'
import { paceText, workouts, type WorkoutKindNumber } from '../../data/training/workouts'

const outings = (person: number, kind: WorkoutKindNumber, since = new Date(0)) =>
  workouts.filter(workout => workout.person === person && workout.kind === kind && workout.ended >= since)
const sum = <Name extends 'kilometres' | 'seconds'>(rows: Record<Name, number>[], name: Name) =>
  rows.reduce((total, row) => total + row[name], 0)

const parts = (seconds: number) => {
  const left = Math.max(0, Math.round(seconds))
  return { hour: Math.floor(left / 3600), minute: Math.floor(left / 60) % 60, second: left % 60 }
}
const secondsUntil = (date: Date) => (date.getTime() - Date.now()) / 1000

const STATUS: Record<Stage, number> = { announced: 1, 'check-in': 2, over: 3, waiting: 4, running: 5 }

/** How often the user has finished a race of this distance, and their best time. */
function finishes(person: number, kilometres: number) {
  const times = entriesOf(person).flatMap(({ group, result }) =>
    result?.isFinished && group.kilometres === kilometres ? [result.seconds] : [],
  )
  const best = parts(Math.min(...times))
  const text = [best.hour, best.minute, best.second].map(part => String(part).padStart(2, '0')).join(':')
  return { count: times.length, result: times.length ? text : '–' }
}

/** Totals of runs and walks, and the marathons that the user has entered. */
export default endpoints({
  'POST /addons/running/Index/index': ({ user }) => {
    const runs = outings(user.id, 2)
    const distance = sum(runs, 'kilometres')
    return {
      distance: distance.toFixed(2),
      speed: distance ? `${paceText(distance, sum(runs, 'seconds'))}’’` : '–',
      weekDistance: sum(outings(user.id, 2, inDays(-PAST_WEEK_DAYS)), 'kilometres').toFixed(2),
    }
  },
  'POST /addons/running/Index/getWalkIndex': ({ user }) => {
    const distance = sum(outings(user.id, 3), 'kilometres')
    const today = sum(outings(user.id, 3, inDays(0)), 'kilometres')
    return { distance: distance.toFixed(2), steps: stepsOf(distance), weekSteps: stepsOf(today) }
  },
  'POST /addons/running/Index/endWalkTest': ({ user, fields }) => {
    const [steps, seconds] = [Number(fields.steps), Number(fields.time)]
    if (!(steps >= 0 && seconds >= 0)) refuse('运动数据不完整')
    if (steps) addWalk(user.id, { steps, seconds })
    return say('保存成功')
  },

  'POST /addons/running/Marathon/index': ({ user }) => ({
    whole: finishes(user.id, 42.2),
    half: finishes(user.id, 21.1),
  }),
  'POST /addons/running/Marathon/marathonProject': ({ user }) => {
    const entry = nextMarathon(user.id)
    if (!entry) return { status: 0 }
    const { title, introduction, start } = entry.event
    return {
      id: entry.id,
      status: STATUS[stageOf(entry)],
      title,
      content: introduction,
      acitivity_start_time: dateText(start),
    }
  },
  'POST /addons/running/Marathon/getStartTime': ({ user, fields }) => {
    const entry = marathonEntryOf(user.id, Number(fields.id))
    return { ...parts(secondsUntil(startOf(entry))), title: entry.event.title }
  },
  'POST /addons/running/Marathon/getNumber': ({ user, fields }) => {
    const entry = marathonEntryOf(user.id, Number(fields.id))
    const sites = eventOf(9).online!.route!.map(({ place: [lng, lat] }) => ({ lat, lng }))
    return {
      entry_number: entry.number,
      distance: entry.group.kilometres,
      ...parts(-secondsUntil(startOf(entry))),
      ps_center_site: sites[sites.length >> 1],
      ps_start_site: sites[0],
      ps_end_site: sites.at(-1),
      ps_pass_site: sites.slice(1, -1),
    }
  },
  'POST /addons/running/Marathon/endMarathon': ({ user, fields }) => {
    const entry = marathonEntryOf(user.id, Number(fields.project_id))
    if (entry.number !== fields.id) refuse('参赛号码不正确')
    quit(entry)
    return say('已退赛')
  },
})
