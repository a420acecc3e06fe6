import { ref } from 'vue'
import { readKept } from '@/core/records'
import { getLocation, LocationFailure, locationPermission } from '@/platform/location'
import { closeOnBack, preload, usePage } from '@/platform/pages'
import { askForExemption, isExemptFromPowerSaving } from '@/platform/power-saving'
import { askForMotion } from '@/platform/sensors'
import { writeStorage } from '@/platform/storage'
import { openSettings } from '@/platform/permissions'
import { os } from '@/platform/system'

const SETTINGS = 'sportSettings'
const NOTHING = {
  /** How often the position was refused since it was last allowed. */
  noLocationCount: 0,
  /** Somebody has dealt with the phone's power saving. */
  batterySeted: false,
}
const settings = () => readKept<typeof NOTHING>(SETTINGS, NOTHING)
const note = (change: Partial<typeof NOTHING>) => writeStorage(SETTINGS, { ...settings(), ...change })

const isAndroid = () => os() === 'android'
const runPage = () => `/pages/onlineMarathon/${isAndroid() ? 'runAndroid' : 'runIOS'}`

/** Where the phone's own settings for workouts are explained, or opened. */
export function useSportSettings() {
  const { open } = usePage()
  return () => void (isAndroid() ? open('./sportPermission') : openSettings())
}

/** An iPhone asks by itself as soon as a run begins. */
async function mayLocate() {
  const permission = await locationPermission()
  return isAndroid() ? permission === 'granted' : permission !== 'denied'
}

const askForLocation = () =>
  getLocation({ highAccuracy: true }).then(
    () => true,
    // A phone that may look and finds nothing has allowed it all the same.
    (failure: LocationFailure) => failure.code !== 1,
  )

/**
 * Starts the run of an event, free or along a route, once the phone gives its position and, on Android, won't put the
 * app to sleep. `<RunPermissions>` asks for what is missing.
 */
export function useRunStart(matchId: string, isRoute: () => boolean) {
  const { open, replace } = usePage()
  const isAsking = ref(false)
  /** Somebody wants to run now. Whoever is asked as the page opens only looks at the event. */
  let isStarting = false
  closeOnBack(isAsking)
  const missing = ref<'location' | 'battery'>('location')
  const showSettings = useSportSettings()
  // The run may begin, and end, where no network reaches.
  for (const page of [runPage(), '/pages/onlineMarathon/finishMap']) void preload(page)

  function request(what: 'location' | 'battery') {
    missing.value = what
    isAsking.value = true
  }

  function launch() {
    if (isAndroid() && !settings().batterySeted && !isExemptFromPowerSaving()) {
      note({})
      request('battery')
    } else if (isRoute()) open('./routeMap', { matchId })
    else replace(runPage(), { matchId })
  }

  async function checkLocation() {
    const isFine = await mayLocate()
    if (!isFine) request('location')
    return isFine
  }

  return {
    isAsking,
    missing,
    checkLocation,
    async start() {
      askForMotion()
      isStarting = true
      if (await checkLocation()) launch()
    },

    async allowLocation() {
      isAsking.value = false
      const { noLocationCount } = settings()
      if (noLocationCount && isAndroid()) return void openSettings()
      const isAllowed = await askForLocation()
      note({ noLocationCount: isAllowed ? 0 : noLocationCount + 1 })
      if (isAllowed && isStarting) launch()
      // An iPhone asks before the run, and no second time after a refusal.
      if (!isAllowed && !isAndroid()) void openSettings()
    },

    /** Whatever is done about it: nobody is asked twice. */
    async settleBattery(itself: boolean) {
      note({ batterySeted: true })
      isAsking.value = false
      if (itself) await askForExemption()
      else showSettings()
    },
  }
}
export type RunStart = ReturnType<typeof useRunStart>
