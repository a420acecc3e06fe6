import { reactive, readonly } from 'vue'
import type { PoseFrame } from '@/platform/pose'
import { bodyOf, distanceProblem, type Body } from './body'
import type { Exercise } from './exercises'
import type { SessionGoal } from './goal'
import type { CountingRule, Verdict } from './rules'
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

/**
 * After this many frames without a face, a tip says that the movement is wrong. If `strict` is set, frames out of
 * posture count, too.
 */
const FRAMES_BEFORE_TIP = 80
const DISTANCE_TIPS = {
  close: { frames: 50, tip: '请后退一点', voice: 'new/backOff.mp3' },
  far: { frames: 20, tip: '请前进一点', voice: 'judge/forward.mp3' },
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
  let lastCount = 0
  let misses = 0
  let frames = 0
  const away = { close: 0, far: 0 }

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
    if (!where || ++away[where] < DISTANCE_TIPS[where].frames) return false
    away[where] = 0
    tip(DISTANCE_TIPS[where].tip, 3000)
    stage.say(DISTANCE_TIPS[where].voice)
    return true
  }

  function recognise(body: Body) {
    judge = exercise.rule(body)
    frames = 1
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
    lastCount = Date.now()
    course.every(1000, tick)
  }

  function tick() {
    if (goal.kind !== 'time') session.clock++
    else if (session.clock === 0) end()
    else if (LAST_SECONDS[--session.clock]) stage.say(LAST_SECONDS[session.clock])
  }

  function follow(body: Body) {
    const seen = body.nose.lihood > 0 || exercise.faceless
    const second = goal.kind === 'time' && session.clock === 0 ? undefined : session.clock
    const verdict = seen ? judge(body, { now: Date.now(), second }) : 'unseen'
    if (verdict === 'count') count()
    else if (growsOn.includes(verdict)) session.demonstrates ||= Date.now() - lastCount > 3000
    else if (verdict === 'held') {
      lastCount = Date.now()
      session.demonstrates = false
    }
    notice(verdict)
    // Ask an idle user to step back if outstretched arms don't fit: most movements count only with both hands in view.
    const { nose, left, right } = body
    const stands = [nose, left.ankle, right.ankle].every(({ lihood }) => lihood > 0)
    const isIdle = Date.now() - Math.max(lastCount, lastPrompt) > 5000
    if (isIdle && stands && distanceProblem(body.frame) === 'close' && askToMove('close')) lastPrompt = Date.now()
    if (exercise.cheers && ++frames >= 50 && session.phase === 'running') {
      frames = 0
      stage.say('judge/countingLetsGetStarted.mp3')
    }
  }

  function notice(verdict: Verdict | 'unseen') {
    if (verdict === 'held') {
      misses = 0
      session.tipBottom = ''
    } else if (verdict === 'unseen' || (verdict === 'miss' && exercise.strict)) {
      if (++misses < FRAMES_BEFORE_TIP) return
      misses = 0
      tip('动作不标准', 1000, 'new/bbb.mp3')
    }
  }

  function count() {
    session.num += goal.kind === 'count' ? -1 : 1
    const isLast = goal.kind === 'count' && session.num === 0
    if (!isLast || exercise.soundsLast) stage.score()
    if (goal.kind === 'count' && LAST_COUNTS[session.num] && !exercise.quiet) stage.say(LAST_COUNTS[session.num])
    lastCount = Date.now()
    away.close = 0
    session.demonstrates = false
    if (isLast) end()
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
