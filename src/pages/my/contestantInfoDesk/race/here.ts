import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { addressOf, clearWatch, getLocation, lineOf, watchLocation, type Position } from '@/platform/location'
import { getDistance, type Place } from './course'
import { whileShown } from './shown'

export interface Fix extends Place {
  /** In ms. */
  at: number
}

const fixOf = ({ coords: { latitude: lat, longitude: lng } }: Position): Fix => ({ lat, lng, at: Date.now() })

/** Where the runner is. One watch of the phone serves every screen of a race. */
const here = shallowRef<Fix>()
let users = 0
/** After so many ms it belongs to another race, or to the way to this one. */
const STALE = 300_000
let watch = 0

/** The latest address that was looked up, and where. */
let known: { place: Place; address: string } | undefined
const NEARBY = 0.1
const isNearby = (place: Place) =>
  !!known && getDistance(known.place.lat, known.place.lng, place.lat, place.lng) <= NEARBY

async function lookUp(place: Place) {
  const before = known
  known = { place, address: '' }
  const address = await addressOf({ latitude: place.lat, longitude: place.lng }).catch(() => undefined)
  if (address) known = { place, address: lineOf(address) }
  else known = before
}

/** Follows the runner for as long as the calling page or sub-window shows. */
export function useRunner() {
  whileShown(() => {
    if (here.value && Date.now() - here.value.at > STALE) here.value = undefined
    if (!users++)
      watch = watchLocation(
        { highAccuracy: true },
        position => {
          here.value = fixOf(position)
          if (!isNearby(here.value)) void lookUp(here.value)
        },
        ({ code }) => code === 1 && toast('请打开定位权限', { duration: 3000 }),
      )
    return () => {
      if (!--users) clearWatch(watch)
    }
  })
  return here
}

/** So old may a position be that help is sent to, and so long is a newer one waited for, in ms. */
const FRESH = 10_000

/** For help: where the runner is now, or was last, with the address if it is known. It never waits for that. */
export async function whereToHelp() {
  const isFresh = here.value && Date.now() - here.value.at < FRESH
  if (!isFresh) {
    const found = getLocation({ highAccuracy: true }).then(fixOf, () => undefined)
    const patience = new Promise<undefined>(go => setTimeout(go, FRESH, undefined))
    here.value = (await Promise.race([found, patience])) ?? here.value
  }
  const place = here.value
  return place && { lng: place.lng, lat: place.lat, address: isNearby(place) ? known!.address : '' }
}
