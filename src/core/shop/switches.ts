import { reactive } from 'vue'
import { usePositionSwitch } from '@/platform/location'
import { readStorage, watchStorage, writeStorage } from '@/platform/storage'
import { keepUpright } from '@/platform/orientation'

/** Where they are stored. */
export const SWITCHES_KEY = 'fenwshop:config'

const stored = () => ({
  /** Says so after a screenshot. */
  screenshot: true,
  /** The screen turns with the phone. */
  position: false,
  /** Asks where the phone is. */
  map: true,
  ...readStorage<object>(SWITCHES_KEY),
})

/** What somebody lets the app do on this phone. */
export const switches = reactive(stored())
export type Switches = typeof switches
watchStorage(SWITCHES_KEY, () => void Object.assign(switches, stored()))

export const setSwitches = (part: Partial<Switches>) => writeStorage(SWITCHES_KEY, { ...switches, ...part })

usePositionSwitch({ isOn: () => switches.map, turnOn: () => setSwitches({ map: true }) })
if (!switches.position) void keepUpright()
