import { computed, watch } from 'vue'
import { shortTimeText } from '@/core/raceday/help-call-notice'
import { toast } from '@/platform/dialogs'
import { getLocation } from '@/platform/location'
import { readStorage, writeStorage } from '@/platform/storage'
import { useLivePosition } from '@/ui/maps/live-position'
import type { LatLng } from './course'
import type { Sighting } from './progress'

const MAX_ERROR_M = 100

export type HelpPlace = LatLng & { address: string }
/** The runner's last position on any page of a race, and when it was found (ms). */
type LastPlace = HelpPlace & { at: number }
const LAST_PLACE_KEY = 'lastPlace'

/** An older place is never sent with a call for help. */
const LAST_PLACE_MAX_AGE_MS = 3 * 3_600_000
/** With an older place, a call for help also says when the runner was there. */
const CURRENT_PLACE_MAX_AGE_MS = 30_000
/**
 * If the user has turned off positions in the app, a call for help still looks for the phone's position, for this long.
 */
const POSITION_WAIT_MS = 5000
/** How often to try to find the phone's exact position for a call for help. Each try may take 20 seconds. */
const LOCATE_TRIES = 30

/** Where the runner is, for as long as the calling page or sub-window shows. */
export function useRunnerPosition() {
  const own = useLivePosition({ named: true, whileShown: true })
  const here = computed(() => own.point && { lat: own.point.latitude, lng: own.point.longitude })

  function remember() {
    const last: LastPlace | undefined = here.value && {
      ...here.value,
      address: own.address,
      at: own.heardAt,
    }
    if (last) writeStorage(LAST_PLACE_KEY, last)
  }
  watch([here, () => own.address], remember)
  watch(
    () => own.isHidden,
    isHidden => isHidden && toast('请打开定位权限', { duration: 3000 }),
  )

  /** Whether the position's error is below a limit (m): some positions come from a phone mast, streets away. */
  const isSure = (within = MAX_ERROR_M) => (own.position?.coords.accuracy ?? 0) < within
  return {
    here,
    /** The position for measuring the distance; undefined if it isn't exact enough. */
    sighting: (within?: number): Sighting | undefined =>
      here.value && isSure(within) ? { ...here.value, at: Date.now(), heardAt: own.heardAt } : undefined,
    /**
     * The runner's place for a call for help. Without reception, as under a bridge, it is the last known one, with its
     * time. The address may be missing, as the call doesn't wait for it. If `isVague`, the place is old or inexact, and
     * has to be corrected later.
     */
    async whereToHelp() {
      await own.fresh()
      remember()
      const late = new Promise<undefined>(done => setTimeout(done, POSITION_WAIT_MS))
      const found = own.isHidden && (await Promise.race([findExactPlace(), late]))
      if (found) return { place: found, isVague: false }
      const last = readStorage<LastPlace>(LAST_PLACE_KEY)
      if (!last || Date.now() - last.at > LAST_PLACE_MAX_AGE_MS) return undefined
      const { lng, lat, address, at } = last
      const isOld = Date.now() - at > CURRENT_PLACE_MAX_AGE_MS
      return {
        place: { lng, lat, address: isOld ? `${address}（${shortTimeText(at)}的位置）` : address },
        isVague: isOld || !isSure(),
      }
    },
  }
}

/**
 * Locates the phone for a call for help, even if the user has turned off positions in the app. Returns only an exact
 * position.
 */
async function findExactPlace(): Promise<HelpPlace | undefined> {
  const { coords } = (await getLocation({ highAccuracy: true, forHelp: true }).catch(() => undefined)) ?? {}
  return coords && coords.accuracy < MAX_ERROR_M
    ? { lng: coords.longitude, lat: coords.latitude, address: '' }
    : undefined
}

/** Tries to find the phone's exact position for some minutes, even after the calling page has closed. */
export async function locateExactly() {
  for (let tries = 0; tries < LOCATE_TRIES; tries++) {
    const found = await findExactPlace()
    if (found) return found
    await new Promise(done => setTimeout(done, 2000))
  }
  return undefined
}
