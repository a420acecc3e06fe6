import { request } from './http'
import { clearWatch, MAX_ERROR_M, watchLocation, type Position } from './location'
import { createOutbox } from './outbox'
import { startSteps, stopSteps } from './sensors'
import { steadyNow } from './steady-clock'

export interface StepEvent {
  detail: { stepCount: number }
}
export interface ResultEvent {
  detail: {
    /** Body of the server's reply, as JSON. */
    data: string
    stepCount: number
  }
}
export interface StepSample {
  /** Seconds since the start, without the pauses. */
  time: number
  /** Empty if steps can't be counted. */
  step: number | ''
  lng?: number
  lat?: number
}

/**
 * Regularly sends the number of steps and, if wanted, the position to an address. What can't be sent yet is added to
 * `waiting`, and sent later.
 */
export function createStepUploader(
  heard: {
    onStep?(event: StepEvent): void
    onResult?(event: ResultEvent): void
    /** Called for each position with its accuracy in metres, also if it is too inexact to be sent. */
    onAccuracy?(accuracy: number): void
    /**
     * Returns false if the server has refused a sample: it is then dropped. Throws if the sample has to be sent again
     * later.
     */
    isTaken?(reply: unknown): boolean
  },
  waiting: StepSample[] = [],
) {
  let address = ''
  let token = () => ''
  let interval = 0
  let withPositions = false

  let steps = 0
  let seconds = 0
  let since: number | undefined
  let position: Position | undefined
  let watch: number | undefined
  let timer: ReturnType<typeof setInterval> | undefined
  let result: ResultEvent | undefined

  const elapsed = () => seconds + (since === undefined ? 0 : (steadyNow() - since) / 1000)
  const getStep = () => heard.onStep?.({ detail: { stepCount: steps } })
  const getResult = () => result && heard.onResult?.(result)

  const outbox = createOutbox(waiting, async sample => {
    // Adds the measured values to the address, in place of any values of the same name.
    const url = new URL(address, location.href)
    for (const [name, value] of Object.entries(sample)) url.searchParams.set(name, String(value))
    const { data } = await request({ url: url.href, header: { token: token() } })
    const isTaken = heard.isTaken?.(data)
    result = { detail: { data: JSON.stringify(data), stepCount: steps } }
    getResult()
    return isTaken
  })

  function sample() {
    const sample = { time: Math.floor(elapsed()), step: steps }
    if (!withPositions) return outbox.add(sample)
    // Without a new position, nothing is sent: the last one would mean that the runner stands still.
    if (!position) return
    const { longitude: lng, latitude: lat } = position.coords
    position = undefined
    outbox.add({ ...sample, lng, lat })
  }

  function resume() {
    if (since !== undefined) return
    since = steadyNow()
    const before = steps
    startSteps(counted => {
      steps = before + counted
      getStep()
    })
    if (withPositions)
      watch = watchLocation({ highAccuracy: true }, found => {
        const { accuracy } = found.coords
        heard.onAccuracy?.(accuracy)
        if (accuracy <= MAX_ERROR_M) position = found
      })
    if (address) timer = setInterval(sample, interval)
  }

  function pause() {
    if (since === undefined) return
    seconds = elapsed()
    since = undefined
    stopSteps()
    clearInterval(timer)
    if (watch !== undefined) clearWatch(watch)
  }

  return {
    /**
     * Starts to count steps and to send them: to the address `to`, once in `every` ms, with the token that `as` returns.
     * `counted` steps and `passed` seconds continue an earlier workout. Positions are only sent if `positions` is set.
     */
    start(to = '', as = () => '', counted = 0, passed = 0, every = 5000, positions = false) {
      pause()
      address = to
      token = as
      steps = counted
      seconds = passed
      interval = every
      withPositions = positions
      resume()
      if (to) void outbox.settle()
    },
    getStep,
    getResult,
    pause,
    resume,
    stop: pause,
    settle: outbox.settle,
    /** Sends the present steps and position at once. Call this when the user may not come back soon, as in a pause. */
    report: () => address && sample(),
  }
}
