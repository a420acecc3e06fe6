import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PoseFrame } from '@/platform/pose'
import type { Exercise } from './exercises'
import type { SessionGoal } from './goal'
import { hold, swing } from './rules'
import { createSession, type SessionProgress } from './session'

/** A body of which only the nose matters: high or low, in the picture or not. */
const frame = (height: number, lihood = 1): PoseFrame =>
  Array.from({ length: 33 }, (_, index) => ({ x: 10 * index, y: index ? 40 * index : height, lihood }))
const [UP, DOWN] = [frame(0), frame(100)]

const bow: Exercise = {
  title: '鞠躬',
  dankcal: 0.1,
  start: ({ nose }) => nose.y === 0,
  rule: swing({ counts: ({ nose }) => nose.y > 50, arms: ({ nose }) => nose.y < 50 }),
  outline: '',
  voice: 'bow',
}

let heard: string[]
beforeEach(() => {
  vi.useFakeTimers()
  heard = []
})
afterEach(() => void vi.useRealTimers())

function begin(goal: SessionGoal, exercise = bow, progress?: SessionProgress) {
  const stage = {
    say: (file: string) => heard.push(file.replace(/^new\/|\.mp3$/g, '')),
    score: () => heard.push('+'),
    music: vi.fn(),
    finished: vi.fn(),
  }
  return { stage, ...createSession(exercise, goal, stage, progress) }
}
/** Brings a session from the start posture to "GO". */
function run(training: ReturnType<typeof begin>) {
  training.onPointsInfo(UP)
  vi.advanceTimersByTime(7200)
  heard = []
}

test('starts the exercise after a countdown once the user has taken the start posture', () => {
  const { session, onPointsInfo } = begin({ kind: 'free' })
  onPointsInfo(DOWN)
  expect(session.phase).toBe('waiting')
  onPointsInfo(UP)
  onPointsInfo(DOWN)
  expect(session).toMatchObject({ phase: 'recognised', num: 0 })
  vi.advanceTimersByTime(7199)
  expect(heard).toEqual(['success', 'bow', 'num3', 'num2', 'num1', 'go'])
  expect(session.phase).toBe('countdown')
  vi.advanceTimersByTime(1)
  expect(session).toMatchObject({ phase: 'running', countdown: 'GO', clock: 0 })
})

test('asks the user for the start posture every 5 seconds until they take it', () => {
  const { onPointsInfo } = begin({ kind: 'free' })
  for (let ms = 0; ms < 10_500; ms += 100) {
    onPointsInfo(DOWN)
    vi.advanceTimersByTime(100)
  }
  expect(heard).toEqual(['first', 'first'])
  onPointsInfo(DOWN)
  onPointsInfo(UP)
  vi.advanceTimersByTime(1500)
  expect(heard).toEqual(['first', 'first', 'success'])
})

test('asks the user to step back if a hand is out of view before the start', () => {
  const { session, onPointsInfo } = begin({ kind: 'free' })
  const near = DOWN.map((point, index) => (index === 15 ? { ...point, lihood: 0 } : point))
  for (let frames = 0; frames < 50; frames++) onPointsInfo(near)
  expect([session.tipBottom, heard]).toEqual(['请后退一点', ['backOff']])
})

test('asks the user to step back during an exercise only if their movements no longer count', () => {
  const training = begin({ kind: 'free' }, { ...bow, faceless: true })
  run(training)
  const without = (...points: number[]) =>
    UP.map((point, index) => (points.includes(index) ? { ...point, lihood: 0 } : point))
  for (let ms = 0; ms < 12_000; ms += 100) {
    training.onPointsInfo(without(15))
    vi.advanceTimersByTime(100)
  }
  expect(heard).toEqual(['backOff'])
  // There is no tip for users whose movements count, however slowly. Users who come to the phone to end the session get
  // none either.
  for (let ms = 0; ms < 40_000; ms += 100) {
    training.onPointsInfo(ms % 4000 ? without(15) : DOWN)
    vi.advanceTimersByTime(100)
  }
  expect(heard.filter(voice => voice === 'backOff')).toHaveLength(1)
  heard = []
  for (const end of [0, 27]) for (let frames = 0; frames < 100; frames++) training.onPointsInfo(without(15, end))
  expect(heard).toEqual([])
})

test('announces the last seconds and the end of a timed exercise', () => {
  const training = begin({ kind: 'time', seconds: 32 })
  run(training)
  vi.advanceTimersByTime(32_000)
  expect(training.session).toMatchObject({ phase: 'running', clock: 0 })
  expect(heard).toEqual(['ban', 'lastTen', 'num5', 'num4', 'num3', 'num2', 'num1', 'end'])
  vi.advanceTimersByTime(1500)
  expect(training.stage.finished).toHaveBeenCalledOnce()
})

test('ends the exercise when the user reaches the goal number of movements', () => {
  const training = begin({ kind: 'count', count: 6 })
  run(training)
  for (let bows = 0; bows < 8; bows++) [DOWN, DOWN, UP].forEach(training.onPointsInfo)
  expect(training.session).toMatchObject({ phase: 'finishing', num: 0 })
  expect(heard).toEqual(['+', 'lastFive', '+', '+', '+', '+', 'end'])
  training.end()
  training.end()
  vi.advanceTimersByTime(5000)
  expect(training.stage.finished).toHaveBeenCalledOnce()
})

test('pauses and resumes the clock and the count, even after repeated taps', () => {
  const training = begin({ kind: 'free' })
  run(training)
  vi.advanceTimersByTime(2500)
  for (let taps = 0; taps < 3; taps++) {
    training.pause()
    training.pause()
    training.onPointsInfo(DOWN)
    training.resume()
    training.resume()
  }
  expect(training.session).toMatchObject({ clock: 2, num: 0 })
  vi.advanceTimersByTime(3000)
  expect(training.session.clock).toBe(5)
  training.onPointsInfo(DOWN)
  expect(training.session.num).toBe(1)
})

test('restarts a countdown that was interrupted by a pause', () => {
  const training = begin({ kind: 'free' })
  training.pause()
  training.onPointsInfo(UP)
  training.resume()
  expect(training.session.phase).toBe('waiting')

  training.onPointsInfo(UP)
  vi.advanceTimersByTime(5000)
  training.pause()
  vi.advanceTimersByTime(60_000)
  expect(training.session).toMatchObject({ phase: 'paused', countdown: undefined })
  training.resume()
  expect(training.session).toMatchObject({ phase: 'countdown', countdown: 3 })
})

test('continues an interrupted exercise with its former time and count', () => {
  const training = begin({ kind: 'count', count: 6 }, bow, { clock: 40, num: 2 })
  run(training)
  vi.advanceTimersByTime(2000)
  for (let bows = 0; bows < 2; bows++) [DOWN, UP].forEach(frame => training.onPointsInfo(frame))
  expect(training.session).toMatchObject({ phase: 'finishing', clock: 42, num: 0 })
})

test('counts a held posture once a second, beginning after the first full second', () => {
  const training = begin({ kind: 'free' }, { ...bow, rule: hold(({ nose }) => nose.y > 50) })
  run(training)
  const counts = [0, 1, 2].map(() => {
    for (let frames = 0; frames < 10; frames++) {
      training.onPointsInfo(DOWN)
      vi.advanceTimersByTime(100)
    }
    return training.session.num
  })
  expect(counts).toEqual([0, 1, 2])
})

test.each([
  [{ atOnce: true }, 60],
  [{ atOnce: false }, 60],
  [{ atOnce: true }, 30],
  [{ atOnce: false }, 30],
])('with the option %o, counts all %i seconds of a timed exercise if the posture is held', (options, seconds) => {
  const training = begin({ kind: 'time', seconds }, { ...bow, rule: hold(({ nose }) => nose.y > 50, options) })
  run(training)
  const hold10th = () => {
    training.onPointsInfo(DOWN)
    vi.advanceTimersByTime(100)
  }
  for (let frames = 0; frames < 10 * seconds; frames++) hold10th()
  expect(training.session).toMatchObject({ clock: 0, num: seconds })
  for (let frames = 0; frames < 20; frames++) hold10th()
  expect(training.session).toMatchObject({ phase: 'finishing', num: seconds })
})

test("shows a tip once the user's face has been out of view for 80 camera frames", () => {
  const training = begin({ kind: 'free' })
  run(training)
  training.onPointsInfo(UP)
  expect(training.session.demonstrates).toBe(false)
  training.onPointsInfo(DOWN)
  for (let frames = 0; frames < 79; frames++) training.onPointsInfo(frame(0, 0))
  expect(training.session.tipBottom).toBe('')
  training.onPointsInfo(frame(0, 0))
  expect(training.session).toMatchObject({ tipBottom: '动作不标准', num: 1, demonstrates: false })
  vi.advanceTimersByTime(3001)
  expect(heard).toEqual(['+', 'bbb'])
  training.onPointsInfo(DOWN)
  expect(training.session).toMatchObject({ tipBottom: '', demonstrates: true })
  training.onPointsInfo(UP)
  training.onPointsInfo(DOWN)
  expect(training.session.demonstrates).toBe(false)
})
