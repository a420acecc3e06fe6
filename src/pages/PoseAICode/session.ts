import { reactive, readonly } from 'vue'
import type { PoseFrame } from '@/platform/pose'
import { bodyOf, distanceProblem, onlyHandsAreOut, type Body } from './body'
import type { Exercise, Failure } from './exercises'
import type { SessionGoal } from './goal'
import type { CountingRule } from './rules'
import { createTimers } from './timers'

/** What the screen shows. */
export interface PoseSession {
  phase: 'waiting' | 'recognised' | 'introduction' | 'countdown' | 'running' | 'paused' | 'finishing'
  /** Seconds left in a timed session. In other sessions, the seconds that have passed. */
  clock: number
  /** Number of counts so far; if the goal is a number of counts, how many are left. */
  num: number
  countdown?: 3 | 2 | 1 | 'GO'
  tipBottom: string
  /** Whether the demonstration is shown large. */
  demonstrates: boolean
}

/** How far a session has got: enough to continue from there. */
export type SessionProgress = Pick<PoseSession, 'clock' | 'num'>

export const startingProgress = (goal: SessionGoal): SessionProgress => ({
  clock: goal.kind === 'time' ? goal.seconds : 0,
  num: goal.kind === 'count' ? goal.count : 0,
})

/** What a session needs from its page. */
export interface SessionHandlers {
  /** Plays a voice from static/audio; a new one cuts off the last. */
  say(file: string): void
  score(): void
  music(on: boolean): void
  /** The start posture was recognised. */
  recognised?(): void
  /** The countdown says "go": a video begins here. */
  go?(): void
  finished(): void
}

/** Recordings that are played when this many seconds are left. */
const LAST_SECONDS: Record<number, string> = {
  30: 'new/ban.mp3',
  10: 'new/lastTen.mp3',
  6: 'new/num5.mp3',
  5: 'new/num4.mp3',
  4: 'new/num3.mp3',
  3: 'new/num2.mp3',
  2: 'new/num1.mp3',
  1: 'new/end.mp3',
}
/** Recordings that are played when this many counts are left. */
const LAST_COUNTS: Record<number, string> = { 5: 'new/lastFive.mp3', 0: 'new/end.mp3' }

const DISTANCE_TIPS = {
  close: { tip: '请后退一点', voice: 'new/backOff.mp3' },
  far: { tip: '请前进一点', voice: 'judge/forward.mp3' },
}

/** Counts frames of one kind, so that something happens only after `limit` of them. */
function countFrames(limit: number) {
  let frames = 0
  return {
    /** Adds a frame. Returns whether the limit was reached; it then begins again. */
    add() {
      frames = (frames + 1) % limit
      return frames === 0
    },
    reset: () => void (frames = 0),
  }
}

/** One training before the camera, from the start posture to the end. Independent of browser and page. */
export function createSession(
  exercise: Exercise,
  goal: SessionGoal,
  stage: SessionHandlers,
  { clock, num } = startingProgress(goal),
) {
  const session = reactive<PoseSession>({
    phase: 'waiting',
    clock,
    num,
    tipBottom: '',
    demonstrates: false,
  })
  const { growsOn = ['miss'], prompt = 'new/first.mp3', voiceTime = 2000 } = exercise

  /** Timers that a pause stops: those of the introduction, the countdown and the clock. */
  const course = createTimers()
  const tips = createTimers()
  let pausedIn: PoseSession['phase'] = 'waiting'
  let judge: ReturnType<CountingRule>
  let lastPrompt = -Infinity
  /** When a movement last counted, or the posture was last held. */
  let lastSuccess = 0
  const framesAway = { close: countFrames(50), far: countFrames(20) }
  const framesWrong = countFrames(80)
  const framesBetweenCheers = countFrames(50)

  function tip(text: string, ms: number, voice?: string) {
    tips.clear()
    session.tipBottom = text
    tips.after(ms, () => {
      session.tipBottom = ''
      if (voice) stage.say(voice)
    })
  }

  function askForPosture(frame: PoseFrame) {
    if (askToMove(distanceProblem(frame)) || Date.now() - lastPrompt <= 5000) return
    lastPrompt = Date.now()
    course.after(1000, () => stage.say(prompt))
  }

  /** Asks a user who has stood too near or too far for a while to move. Returns whether the user was asked now. */
  function askToMove(where: ReturnType<typeof distanceProblem>) {
    if (!where || !framesAway[where].add()) return false
    tip(DISTANCE_TIPS[where].tip, 3000)
    stage.say(DISTANCE_TIPS[where].voice)
    return true
  }

  function recognise(body: Body) {
    judge = exercise.rule(body)
    course.clear()
    session.phase = 'recognised'
    stage.recognised?.()
    stage.say('new/success.mp3')
    const { voice } = exercise
    if (!voice) return course.after(2000, startCountdown)
    course.after(1000, () => (session.phase = 'introduction'))
    course.after(2000, () => stage.say(`new/${voice}.mp3`))
    course.after(2000 + voiceTime, startCountdown)
  }

  function startCountdown() {
    session.phase = 'countdown'
    const show = (sign: PoseSession['countdown'], voice: string) => {
      session.countdown = sign
      stage.say(voice)
    }
    show(3, 'new/num3.mp3')
    course.after(900, () => show(2, 'new/num2.mp3'))
    course.after(1700, () => show(1, 'new/num1.mp3'))
    course.after(2700, () => {
      stage.say('new/go.mp3')
      stage.go?.()
    })
    course.after(3200, () => {
      session.countdown = 'GO'
      run()
    })
    course.after(3700, () => (session.countdown = undefined))
  }

  function run() {
    session.phase = 'running'
    lastSuccess = Date.now()
    course.every(1000, tick)
  }

  function tick() {
    if (goal.kind !== 'time') session.clock++
    else if (session.clock === 0) end()
    else if (LAST_SECONDS[--session.clock]) stage.say(LAST_SECONDS[session.clock])
  }

  function follow(body: Body) {
    const isJudged = body.nose.lihood > 0 || exercise.faceless
    const second = goal.kind === 'time' && session.clock === 0 ? undefined : session.clock
    const verdict = isJudged ? judge(body, { now: Date.now(), second }) : 'unseen'
    if (verdict === 'count') count()
    else if (verdict === 'held') praise()
    else correct(verdict)

    const isIdle = Date.now() - Math.max(lastSuccess, lastPrompt) > 5000
    // Most movements count only with both hands in view.
    if (isIdle && onlyHandsAreOut(body) && askToMove('close')) lastPrompt = Date.now()
    if (exercise.cheers && session.phase === 'running' && framesBetweenCheers.add())
      stage.say('judge/countingLetsGetStarted.mp3')
  }

  function count() {
    session.num += goal.kind === 'count' ? -1 : 1
    const isLast = goal.kind === 'count' && session.num === 0
    if (!isLast || exercise.soundsLast) stage.score()
    if (goal.kind === 'count' && LAST_COUNTS[session.num] && !exercise.quiet) stage.say(LAST_COUNTS[session.num])
    lastSuccess = Date.now()
    session.demonstrates = false
    framesAway.close.reset()
    if (isLast) end()
  }

  function praise() {
    lastSuccess = Date.now()
    session.demonstrates = false
    framesWrong.reset()
    session.tipBottom = ''
  }

  function correct(verdict: Failure) {
    if (growsOn.includes(verdict)) session.demonstrates ||= Date.now() - lastSuccess > 3000
    const isWrong = verdict === 'unseen' || (verdict === 'miss' && exercise.strict)
    if (isWrong && framesWrong.add()) tip('动作不标准', 1000, 'new/bbb.mp3')
  }

  function end() {
    if (session.phase === 'finishing') return
    session.phase = 'finishing'
    course.clear()
    course.after(500, stage.finished)
  }

  return {
    session: readonly(session),
    end,

    onPointsInfo(frame: PoseFrame, people = 1) {
      if (session.phase === 'running') return follow(bodyOf(frame))
      if (session.phase !== 'waiting') return
      if (people > 1) tip('画面中有其他人，请一个人训练', 1000)
      const body = bodyOf(frame)
      if (exercise.start?.(body) ?? true) recognise(body)
      else askForPosture(frame)
    },

    pause() {
      if (session.phase === 'paused' || session.phase === 'finishing') return
      pausedIn = session.phase
      session.phase = 'paused'
      session.countdown = undefined
      course.clear()
      stage.music(false)
    },

    /** Continues where the session was paused; a countdown begins again. */
    resume() {
      if (session.phase !== 'paused') return
      stage.music(true)
      if (pausedIn === 'running') run()
      else if (pausedIn === 'waiting') session.phase = 'waiting'
      else startCountdown()
    },

    close() {
      course.clear()
      tips.clear()
      stage.music(false)
    },
  }
}
