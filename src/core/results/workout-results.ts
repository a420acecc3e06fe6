import { toast } from '@/platform/dialogs'
import { addon } from '../api/addon'
import { v1 } from '../api/v1'
import { dataEvenIfRefused } from '../api/failures'
import { blankIfRefused, parseRecord } from '../api/records'
import { clearMeasuredWorkout, sendRemainingPositions, type MeasuredRun } from '../runs/measuring'
import {
  fetchUnfinishedWalk,
  endUnfinishedWalk,
  matchReporting,
  walkReporting,
  type StepReporting,
  type UnfinishedWalk,
} from '../runs/step-walks'
import { storedWorkouts, storeWorkout, workoutOf, type Workout } from '../runs/stored'
import { KILOCALORIES_A_KILOMETRE, KILOMETRES_A_STEP } from '../runs/steps'
import { fetchSavedFigures, hasResultArrived } from './efforts'
import type { ResultSender, ResultTexts } from './sender'

/** Estimates the distance of a number of steps, in kilometres. */
export const distanceOf = (steps: number) => (steps * KILOMETRES_A_STEP).toFixed(2)
export const energyOf = (kilometres: string, digits = 2) =>
  (Number(kilometres) * KILOCALORIES_A_KILOMETRE).toFixed(digits)

type Run = MeasuredRun & { clock: { passed: number } }
/** A workout that is measured by steps alone. */
interface Steps {
  seconds: number
  steps: number
}
interface Walk {
  time: number
  steps: number
  /** False until it is clear whether the walk continues an earlier part that the servers have stored. */
  isTakenUp: boolean
}

/** By `model` in the page's URL: the servers' number for the kind of workout. Any other workout is a run (2). */
const PLATE_TYPES: Record<string, number> = { 开始徒步: 3, 开始骑行: 4 }

const runTexts = ({ query: { model = '' }, run }: Workout<Run>): ResultTexts => {
  const plate = PLATE_TYPES[model] ?? 2
  return {
    began: String(run.began),
    name: `户外${plate === 2 ? '跑步' : model.slice(2)} ${run.distanceNum}公里`,
    km: run.distanceNum,
    seconds: String(Math.floor(run.clock.passed / 1000)),
    kcal: String(run.calories),
    plate: String(plate),
    pace: run.pace.replaceAll("'", '’'),
  }
}
const treadmillTexts = ({ run: { steps, seconds } }: Workout<Steps>): ResultTexts => {
  const km = distanceOf(steps)
  return { km, time: String(seconds), power: energyOf(km) }
}
const footTexts = ({ run: { steps, seconds } }: Workout<Steps>): ResultTexts => {
  const km = distanceOf(steps)
  return { km, seconds: String(seconds), steps: String(steps), kcal: energyOf(km, 0) }
}
const walkTexts = ({ query, run: { steps, time } }: Workout<Walk>): ResultTexts => ({
  km: distanceOf(steps),
  seconds: String(time),
  steps: String(steps),
  match_id: query.matchId ?? query.id ?? '',
})

/**
 * Whether the phone has stored this walk, too, and so sends it by itself: ended here, it would be saved twice. Of a walk
 * that was reported while it was recorded (`isTakenUp`), the servers may have only a part.
 */
const isOnPhone = ({ time, step }: UnfinishedWalk) =>
  storedWorkouts().some(({ run }) => {
    const walk = run as Partial<Walk>
    return walk.isTakenUp || (walk.time === time && walk.steps === step)
  })

/**
 * How a walk is sent. First it is reported as unfinished, which the servers store until a walk is saved. After a lost
 * reply, the walk counts as saved if the servers no longer have an unfinished one.
 */
const walkSender = (kind: StepReporting): ResultSender => ({
  isMeasured: true,
  async prepare(told, checkTurn) {
    const { workout, match_id = '', seconds, steps } = told
    const walked = { time: Number(seconds), step: Number(steps), match_id }
    if (!workoutOf<Walk>(Number(workout))?.run.isTakenUp) {
      const left = await fetchUnfinishedWalk(kind, match_id)
      await checkTurn()
      if (left && left.time !== walked.time && !isOnPhone(left)) await endUnfinishedWalk(kind, left, match_id)
      await checkTurn()
    }
    await dataEvenIfRefused(kind.report(walked))
    return told
  },
  save: ({ match_id = '', seconds, steps }) => kind.save({ time: Number(seconds), step: Number(steps), match_id }),
  mark: async () => parseRecord(await kind.report(), { time: 0 }),
  isSeen: (_, now) => !Number(now?.time),
})

export const workoutSenders = {
  run: {
    isMeasured: true,
    async prepare(told, checkTurn) {
      const workout = workoutOf<Run>(Number(told.workout))
      if (!workout) return undefined
      const run = await sendRemainingPositions(workout.run, checkTurn, run => storeWorkout({ ...workout, run }))
      const now = { ...told, ...runTexts({ ...workout, run }) }
      if (Number(now.km) > 0) return now
      toast('距离过短，没有保存')
      return undefined
    },
    async save({ name, km, seconds, kcal, plate, pace }) {
      clearMeasuredWorkout()
      const saved = await v1.saveHistorySports<number>({
        sports_name: name,
        sports_num: km,
        sports_timenum: seconds,
        sports_heats: kcal,
        plate_type: plate,
        pace,
      })
      return { id: Number(saved) || undefined }
    },
    mark: told => fetchSavedFigures(Number(told.plate), told),
    isSeen: hasResultArrived,
  },
  treadmill: {
    save: ({ km, time, power }) => v1.savetreadmill({ sports_num: km, sports_timenum: time, sports_heats: power }),
    mark: ({ time, power }) => fetchSavedFigures(2, { seconds: time, kcal: power }),
    isSeen: (before, now, { power }) => hasResultArrived(before, now, { kcal: power }),
  },
  foot: {
    save: ({ km: distance, seconds: time, steps, kcal }) => addon.endWalkTest({ time, distance, steps, consume: kcal }),
    /** Returns the steps of all the user's walks. Before the first walk, the servers have no such record. */
    mark: () => blankIfRefused(addon.getWalkIndex(), { steps: 0 }),
    isSeen: (before, now, { steps }) => Math.abs(Number(now?.steps) - Number(before.steps) - Number(steps)) <= 1,
  },
  walk: walkSender(walkReporting),
  match: walkSender(matchReporting),
} satisfies Record<string, ResultSender>

/** By page: the kind of result of its workouts, and the function that returns the data to send. */
const resultKindsByPage: Record<string, [keyof typeof workoutSenders, (workout: Workout<never>) => ResultTexts]> = {
  'pages/sport/runStart': ['run', runTexts],
  'pages/sport/runStartAndroid': ['run', runTexts],
  'pages/sport/treadmill': ['treadmill', treadmillTexts],
  'pages/sport/foot': ['foot', footTexts],
  'pages/onlineMarathon/walkAndroid': ['walk', walkTexts],
  'pages/onlineMarathon/walkiOS': ['walk', walkTexts],
  'pages/onlineMarathon/runStartAndroid': ['match', walkTexts],
  'pages/onlineMarathon/runStartIos': ['match', walkTexts],
}

/** The result of a workout as it stands: its kind, and the data to send. */
export function resultDataOf(workout: Workout) {
  const [purpose, tell] = resultKindsByPage[workout.path]
  const told: ResultTexts = { workout: String(workout.id), ...tell(workout as Workout<never>) }
  return { purpose, told }
}

/** How long the workout took. */
export const secondsOf = (workout: Workout) => {
  const { seconds, time } = resultDataOf(workout).told
  return Number(seconds ?? time)
}

/**
 * Whether the workout is too short to be saved. False while positions wait to be sent, as its distance isn't known yet.
 */
export const isTooShort = (workout: Workout) =>
  !(Number(resultDataOf(workout).told.km) > 0) && !((workout.run as Partial<Run>).waiting ?? []).some(({ lng }) => lng)
