import { reactive } from 'vue'
import { usePositionSwitch } from '@/platform/location'
import { readStorage, watchStorage, writeStorage } from '@/platform/storage'
import { keepUpright } from '@/platform/orientation'

/** Where they are stored. */
export const SWITCHES = 'fenwshop:config'

const stored = () => ({
  /** Says so after a screenshot. */
  screenshot: true,
  /** The screen turns with the phone. */
  position: false,
  /** Asks where the phone is. */
  map: true,
  ...readStorage<object>(SWITCHES),
})

/** What somebody lets the app do on this phone. */
export const switches = reactive(stored())
export type Switches = typeof switches
watchStorage(SWITCHES, () => void Object.assign(switches, stored()))

export const setSwitches = (part: Partial<Switches>) => writeStorage(SWITCHES, { ...switches, ...part })

usePositionSwitch({ isOn: () => switches.map, turnOn: () => setSwitches({ map: true }) })
if (!switches.position) void keepUpright()
