import { ref } from 'vue'
import { readStorageAs } from '@/core/api/records'
import { getLocation, LocationFailure, locationPermission } from '@/platform/location'
import { closeOnBack, preload, usePage } from '@/platform/pages'
import { askForExemption, isExemptFromPowerSaving } from '@/platform/power-saving'
import { askForMotion } from '@/platform/sensors'
import { writeStorage } from '@/platform/storage'
import { openSettings } from '@/platform/permissions'
import { os } from '@/platform/system'

const SETTINGS_KEY = 'sportSettings'
const DEFAULT_SETTINGS = {
  /** How often the position was refused since it was last allowed. */
  noLocationCount: 0,
  /** The user has answered the question about power saving. */
  batterySeted: false,
}
const readSettings = () => readStorageAs<typeof DEFAULT_SETTINGS>(SETTINGS_KEY, DEFAULT_SETTINGS)
const changeSettings = (change: Partial<typeof DEFAULT_SETTINGS>) =>
  writeStorage(SETTINGS_KEY, { ...readSettings(), ...change })

const isAndroid = () => os() === 'android'
const runPage = () => `/pages/onlineMarathon/${isAndroid() ? 'runAndroid' : 'runIOS'}`

/**
 * Returns a function that opens the phone's settings or, on Android, a page that explains which settings workouts need.
 */
export function usePhoneSettings() {
  const { open } = usePage()
  return () => void (isAndroid() ? open('./sportPermission') : openSettings())
}

/**
 * Whether the phone lets the app use its position. True on an iPhone that hasn't asked the user yet, as it asks only
 * when the run begins.
 */
async function mayLocate() {
  const permission = await locationPermission()
  return isAndroid() ? permission === 'granted' : permission !== 'denied'
}

const askForLocation = () =>
  getLocation({ highAccuracy: true }).then(
    () => true,
    // Only code 1 is a refusal. After other failures, the position is allowed, but the phone can't find it.
    (failure: LocationFailure) => failure.code !== 1,
  )

/**
 * Starts the run of an event, with or without a fixed route, once the phone gives its position and, on Android, won't
 * put the app to sleep. `<RunPermissions>` asks for what is missing.
 */
export function useRunStart(matchId: string, isRoute: () => boolean) {
  const { open, replace } = usePage()
  const isAsking = ref(false)
  /**
   * Whether the user has tapped to start the run. The page also asks for the position when it opens: allowing it then
   * must not start a run.
   */
  let isStarting = false
  closeOnBack(isAsking)
  const missing = ref<'location' | 'battery'>('location')
  const showSettings = usePhoneSettings()
  // Load these pages now, as a run may begin and end offline.
  for (const page of [runPage(), '/pages/onlineMarathon/finishMap']) void preload(page)

  function request(what: 'location' | 'battery') {
    missing.value = what
    isAsking.value = true
  }

  function launch() {
    if (isAndroid() && !readSettings().batterySeted && !isExemptFromPowerSaving()) {
      changeSettings({})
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
      const { noLocationCount } = readSettings()
      if (noLocationCount && isAndroid()) return void openSettings()
      const isAllowed = await askForLocation()
      changeSettings({ noLocationCount: isAllowed ? 0 : noLocationCount + 1 })
      if (isAllowed && isStarting) launch()
      // After a refusal, an iPhone doesn't ask again: only its settings help.
      if (!isAllowed && !isAndroid()) void openSettings()
    },

    /** Turns off power saving for the app, or shows how to do so. The user isn't asked again, whatever they choose. */
    async settleBattery(itself: boolean) {
      changeSettings({ batterySeted: true })
      isAsking.value = false
      if (itself) await askForExemption()
      else showSettings()
    },
  }
}
export type RunStart = ReturnType<typeof useRunStart>
