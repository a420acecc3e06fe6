import { parseReply } from '@/core/api/client'
import { locationWatch, type LocatedEvent } from '@/core/places/location-watch'
import { sendPosition } from '@/core/runs/measuring'
import { START_ADDRESS_KEY } from '@/core/storage-keys'
import { events } from '@/platform/events'
import { parseJsonOrText } from '@/platform/http'
import { clearWatch, getLocation, MAX_ERROR_M, watchLocation } from '@/platform/location'
import { createOutbox } from '@/platform/outbox'
import { onUnload, usePageEvents } from '@/platform/pages'
import { startSteps, stopSteps } from '@/platform/sensors'
import type { ResultEvent } from '@/platform/step-uploader'
import { writeStorage } from '@/platform/storage'
import { passedSeconds } from '@/ui/runs/run-clock'
import type { Point } from '@/ui/maps/geometry'
import type { CoordinateData } from './figures'
import type { Run } from './run'

/** Finds the positions of a workout and sends them to the server. */
export interface Sampling {
  /** Starts sampling, also again after a pause or a reload. */
  start(): void
  pause(): void
  /** Sends positions that are still waiting. Returns whether all have arrived. */
  settle(): Promise<boolean>
  locate(): Promise<Point | undefined>
}

interface SamplingListeners {
  /**
   * Called for each position, with its accuracy in metres. With the phone's own sampler, there is only a `point` until
   * the first position is sent.
   */
  fix(accuracy: number | undefined, point?: Point): void
  figures(data?: CoordinateData | null): void
}
export type UseSampling = (run: Run, countsSteps: boolean, heard: SamplingListeners) => Sampling

/** Stores the address where a route begins, in case the user publishes it later. */
async function keepAddress() {
  const { addresses = '' } = await getLocation({ geocode: true })
  writeStorage(START_ADDRESS_KEY, addresses)
}

/** The page itself watches the phone's position, and sends each new one. */
export const usePositionWatch: UseSampling = (run, countsSteps, { fix, figures }) => {
  let step: number | '' = ''
  let stopHearing = () => {}

  const outbox = createOutbox(run.waiting, position => sendPosition<CoordinateData>(run, position, figures))

  function upLoadMsg({ msg }: LocatedEvent) {
    const { latitude, longitude, accuracy } = msg.data.coords
    fix(accuracy, { latitude, longitude })
    if (accuracy > MAX_ERROR_M) return
    if (run.uploadType === 'bind') keepAddress().catch(() => {})
    outbox.add({ type: run.uploadType, lng: longitude, lat: latitude, time: passedSeconds(run.clock), step })
    run.uploadType = 'msg'
  }

  function listenPedometer() {
    if (countsSteps) startSteps(counted => (step = counted))
  }

  function pause() {
    locationWatch.clearLocation()
    stopHearing()
    stopSteps()
    // After a pause, steps are counted from 0. If the phone can't count them, `step` stays empty.
    if (step) step = 0
  }
  listenPedometer()
  onUnload(pause)

  return {
    start() {
      pause()
      listenPedometer()
      stopHearing = events.on('runStart', upLoadMsg)
      locationWatch.runStart({ key: 'runStart', time: 5000, enableHighAccuracy: 'true' })
    },
    pause,
    settle: outbox.settle,
    locate: async () => (await getLocation({ highAccuracy: true })).coords,
  }
}

function readFigures(text: string) {
  try {
    return parseReply({ statusCode: 200, header: {}, data: parseJsonOrText(text) }).data as CoordinateData
  } catch {
    return undefined
  }
}

/** The phone's own sampler, in the sub-window, sends the positions. The page finds only the first position itself. */
export const usePhoneSampler: UseSampling = (run, _, { fix, figures }) => {
  const pageEvents = usePageEvents()
  let isRunning = false
  let stopLocating = () => {}

  function onStep() {
    isRunning = true
    pageEvents.emit('startSteps', { state: true, rarget: run.goal.targetTime, statea: run.goal.targetKey })
  }

  function pause() {
    stopLocating()
    pageEvents.emit('pauseSteps', { state: true })
  }

  /** Waits for the first position however long it takes: without it, the whole track would be lost. */
  function AccessLocate() {
    const watch = watchLocation({ highAccuracy: true, maximumAge: 5000 }, ({ coords }) => {
      const { latitude, longitude, accuracy } = coords
      fix(accuracy, { latitude, longitude })
      if (accuracy > MAX_ERROR_M) return
      stopLocating()
      keepAddress().catch(() => {})
      run.waiting.push({ type: 'bind', lng: longitude, lat: latitude, time: passedSeconds(run.clock), step: 0 })
      run.uploadType = 'msg'
      onStep()
    })
    stopLocating = () => clearWatch(watch)
  }

  pageEvents.on<{ msg: ResultEvent }>('stepsValue', ({ msg: { detail } }) => {
    run.steps = detail.stepCount
    figures(readFigures(detail.data))
  })
  pageEvents.on<number>('accuracy', accuracy => fix(accuracy))
  onUnload(() => {
    stopLocating()
    pageEvents.emit('startSteps', { state: false })
  })

  return {
    start() {
      if (isRunning) pageEvents.emit('pauseSteps', { state: false })
      else if (run.uploadType === 'msg') onStep()
      else AccessLocate()
    },
    pause,
    settle() {
      // After a reload during a pause, the sampler doesn't have the server's address yet. Start it for a moment, as it
      // gets the address only then.
      if (!isRunning && run.waiting.length) {
        onStep()
        pause()
      }
      return new Promise(settled => pageEvents.emit('settleSteps', { settled }))
    },
    locate: async () => run.track.at(-1),
  }
}
