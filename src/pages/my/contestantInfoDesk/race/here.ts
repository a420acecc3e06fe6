import { computed, watch } from 'vue'
import { toast } from '@/platform/dialogs'
import { readStorage, writeStorage } from '@/platform/storage'
import { useOwnPlace } from '@/ui/maps/own-place'
import type { Place } from './course'

/** After so many ms the place of a runner is of no use. */
const STALE = 1_800_000

/** In metres. */
const ROUGH = 100

/** Where any screen of a race has last seen the runner, and when (ms). */
type LastPlace = Place & { address: string; at: number }
const LAST = 'lastPlace'

/** Where the runner is, for as long as the calling page or sub-window shows. */
export function useRunner() {
  const own = useOwnPlace({ named: true, whileShown: true })
  const here = computed(() => own.point && { lat: own.point.latitude, lng: own.point.longitude })

  watch([here, () => own.address], ([place]) => {
    if (place) writeStorage(LAST, { ...place, address: own.nameOf(own.point), at: Date.now() } satisfies LastPlace)
  })
  watch(
    () => own.isHidden,
    isHidden => isHidden && toast('请打开定位权限', { duration: 3000 }),
  )

  return {
    here,
    /** Near enough to measure by: some places come from a mast streets away. */
    isSure: () => (own.position?.coords.accuracy ?? 0) < ROUGH,
    /**
     * Under a bridge where nothing is heard, where the runner was before. With the address if it is known: nobody waits
     * for that.
     */
    async whereToHelp() {
      if (!own.isHidden) await own.now()
      const last = readStorage<LastPlace>(LAST)
      if (!last || Date.now() - last.at > STALE) return undefined
      const { lng, lat, address } = last
      return { lng, lat, address }
    },
  }
}
