import { reactive } from 'vue'
import { setPositionSwitch } from '@/platform/location'
import { readStorage, watchStorage, writeStorage } from '@/platform/storage'
import { keepUpright } from '@/platform/orientation'
import { SWITCHES_KEY } from '../storage-keys'

const stored = () => ({
  /** Whether the app shows a notice after a screenshot. */
  screenshot: true,
  /** Whether the screen turns with the phone. */
  position: false,
  /** Whether the app may locate the phone. */
  map: true,
  ...readStorage<object>(SWITCHES_KEY),
})

/** What the user allows the app to do on this phone. */
export const switches = reactive(stored())
export type Switches = typeof switches
watchStorage(SWITCHES_KEY, () => void Object.assign(switches, stored()))

export const setSwitches = (part: Partial<Switches>) => writeStorage(SWITCHES_KEY, { ...switches, ...part })

setPositionSwitch({ isOn: () => switches.map, turnOn: () => setSwitches({ map: true }) })
if (!switches.position) void keepUpright()
