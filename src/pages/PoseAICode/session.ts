import { reactive, readonly } from 'vue'
import type { PoseFrame } from '@/platform/pose'
import { bodyOf, distanceProblem, onlyHandsAreOut, type Body } from './body'
import type { Exercise } from './exercises'
import type { SessionGoal } from './goal'
import type { CountingRule, Verdict } from './rules'
import { createTimers } from './timers'
import { countFrames, createTips } from './tips'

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
  const tips = createTips(session, stage.say)
  let pausedIn: PoseSession['phase'] = 'waiting'
  let judge: ReturnType<CountingRule>
  let lastPrompt = -Infinity
  /** When a movement last counted, or the posture was last held. */
  let lastSuccess = 0
  const framesBetweenCheers = countFrames(50)

  function askForPosture(frame: PoseFrame) {
    if (tips.askToMove(distanceProblem(frame)) || Date.now() - lastPrompt <= 5000) return
    lastPrompt = Date.now()
    course.after(1000, () => stage.say(prompt))
  }

  function recognise(body: Body) {
    judge = exercise.rule(body)
    framesBetweenCheers.add()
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
    else if (verdict === 'held') noticeHeld()
    else noticeUncounted(verdict)
    helpIfIdle(body)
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
    tips.noticeCount()
    if (isLast) end()
  }

  function noticeHeld() {
    lastSuccess = Date.now()
    session.demonstrates = false
    tips.noticeHeld()
  }

  function noticeUncounted(verdict: Verdict | 'unseen') {
    if (growsOn.includes(verdict)) session.demonstrates ||= Date.now() - lastSuccess > 3000
    if (verdict === 'unseen' || (verdict === 'miss' && exercise.strict)) tips.noticeError()
  }

  /** Asks an idle user to step back if a hand is out of view: most movements count only with both hands. */
  function helpIfIdle(body: Body) {
    const isIdle = Date.now() - Math.max(lastSuccess, lastPrompt) > 5000
    if (isIdle && onlyHandsAreOut(body) && tips.askToMove('close')) lastPrompt = Date.now()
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
      if (people > 1) tips.show('画面中有其他人，请一个人训练', 1000)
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
      tips.close()
      stage.music(false)
    },
  }
}
