import { computed, watch } from 'vue'
import { clockOf } from '@/core/call-notice'
import { toast } from '@/platform/dialogs'
import { getLocation } from '@/platform/location'
import { readStorage, writeStorage } from '@/platform/storage'
import { useOwnPlace } from '@/ui/maps/own-place'
import type { Place } from './course'
import type { Sighting } from './progress'

/** In metres. */
const ROUGH = 100

/** Where any screen of a race has last seen the runner, and when (ms). */
export type HelpPlace = Place & { address: string }
type LastPlace = HelpPlace & { at: number }
const LAST = 'lastPlace'

/** After so many ms the place of a runner is of no use, though it says how old it is. */
const STALE = 3 * 3_600_000
/** A place that is older (ms) says when it was theirs. */
const PRESENT = 30_000
/** So long (ms) a call waits for the receiver of a phone that the app may not ask otherwise. */
const SEARCH = 5000
/** So often the receiver is asked again, which gives up after twenty seconds. */
const TRIES = 30

/** Where the runner is, for as long as the calling page or sub-window shows. */
export function useRunner() {
  const own = useOwnPlace({ named: true, whileShown: true })
  const here = computed(() => own.point && { lat: own.point.latitude, lng: own.point.longitude })

  function remember() {
    const last: LastPlace | undefined = here.value && {
      ...here.value,
      address: own.address,
      at: own.heardAt,
    }
    if (last) writeStorage(LAST, last)
  }
  watch([here, () => own.address], remember)
  watch(
    () => own.isHidden,
    isHidden => isHidden && toast('请打开定位权限', { duration: 3000 }),
  )

  /** Near enough to measure by: some places come from a mast streets away. */
  const isSure = (within = ROUGH) => (own.position?.coords.accuracy ?? 0) < within
  return {
    here,
    /** To measure by. */
    sighting: (within?: number): Sighting | undefined =>
      here.value && isSure(within) ? { ...here.value, at: Date.now(), heardAt: own.heardAt } : undefined,
    /**
     * Under a bridge where nothing is heard, where the runner was before, and when. With the address if it is known:
     * nobody waits for that. A place that is old or rough is to be corrected.
     */
    async whereToHelp() {
      await own.fresh()
      remember()
      const late = new Promise<undefined>(done => setTimeout(done, SEARCH))
      const found = own.isHidden && (await Promise.race([surePlace(), late]))
      if (found) return { place: found, isVague: false }
      const last = readStorage<LastPlace>(LAST)
      if (!last || Date.now() - last.at > STALE) return undefined
      const { lng, lat, address, at } = last
      const isOld = Date.now() - at > PRESENT
      return {
        place: { lng, lat, address: isOld ? `${address}（${clockOf(at)}的位置）` : address },
        isVague: isOld || !isSure(),
      }
    },
  }
}

/** Whoever calls for help wants to be found, also with the app's positions turned off. */
async function surePlace(): Promise<HelpPlace | undefined> {
  const { coords } = (await getLocation({ highAccuracy: true, forHelp: true }).catch(() => undefined)) ?? {}
  return coords && coords.accuracy < ROUGH ? { lng: coords.longitude, lat: coords.latitude, address: '' } : undefined
}

/** Where the phone surely is, as soon as its receiver finds it: also when the page that asks has closed. */
export async function laterPlace() {
  for (let tries = 0; tries < TRIES; tries++) {
    const found = await surePlace()
    if (found) return found
    await new Promise(done => setTimeout(done, 2000))
  }
  return undefined
}
