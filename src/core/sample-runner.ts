import { readonly, ref } from 'vue'
import { request } from '@/platform/http'
import { phonePositions, usePositionSource, type LocationFailure, type Position } from '@/platform/location'
import { hasLocalServers } from '@/platform/stand-in'
import { readStorage, writeStorage } from '@/platform/storage'
import type { Path } from './sample-path'

const PATIENCE = 3000

/** When this phone last had a position: a run that is taken up after a restart without one goes on in no sample. */
const POSITIONED = 'positionedAt'
const NO_DESK = 2 * 3600_000

const shown = ref(false)
/** The positions are those of a sample: screens that show them say so. */
export const isSampleRunner = readonly(shown)

/**
 * At a desk there is no position. The local servers then lend a runner on the river path. A real position is always
 * preferred, and once there was one, a lost signal is no desk.
 */
export function lendSampleRunner() {
  if (!hasLocalServers) return
  let isReal = Date.now() - (readStorage<number>(POSITIONED) ?? 0) < NO_DESK

  usePositionSource({
    ...phonePositions,
    watch(options, found, failed) {
      let isStopped = false
      let timer: ReturnType<typeof setInterval> | undefined

      async function lend(failure?: LocationFailure) {
        if (timer) return
        const runner = isReal ? undefined : await findRunner()
        if (isStopped || timer) return
        if (!runner || isReal) return failure && failed(failure)
        shown.value = true
        const report = () => {
          const position = runner(Date.now())
          if (position) found(position)
        }
        timer = setInterval(report, 1000)
        report()
      }

      const stopPhone = phonePositions.watch(
        options,
        position => {
          clearInterval(timer)
          timer = undefined
          shown.value = false
          isReal = true
          notePosition()
          found(position)
        },
        lend,
      )
      // A desk may search for half a minute before it says so. Somebody who is still asked is not hurried.
      const patience = setInterval(async () => {
        if ((await phonePositions.permission()) === 'prompt') return
        clearInterval(patience)
        void lend()
      }, PATIENCE)

      return () => {
        isStopped = true
        stopPhone()
        clearInterval(patience)
        clearInterval(timer)
      }
    },
  })
}

function notePosition() {
  const now = Date.now()
  if (Math.abs(now - (readStorage<number>(POSITIONED) ?? 0)) > 60_000) writeStorage(POSITIONED, now)
}

type Runner = (now: number) => Position | undefined
let fetched: Promise<Runner | undefined> | undefined
const findRunner = () =>
  (fetched ??= Promise.all([request<Path>({ url: '/map/runner' }), import('./sample-path')]).then(
    ([{ statusCode, data }, { runnerAt }]) => (statusCode === 200 ? now => runnerAt(data, now) : undefined),
    () => (fetched = undefined),
  ))
