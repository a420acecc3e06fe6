import { openLazyOverlay } from '@/platform/dialogs'
import type { Point } from './geometry'

export interface ChosenPlace extends Point {
  /** Name of the place, or its street and number. */
  name: string
  /** The full address, with province, city and district. */
  address: string
  province: string
  city: string
  district: string
}

/** Lets the user choose a place on the map. It opens at `start` or, without that, at the phone's position. */
export const pickPlace = (start?: Point) => openLazyOverlay<ChosenPlace>(() => import('./PlacePicker.vue'), { start })
