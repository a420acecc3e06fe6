import { isReactive, watch } from 'vue'
import { isExpected, reasonOf, SignInNeeded } from '@/core/failures'
import { signedIn } from '@/core/session'
import { HttpFailure } from '@/platform/http'
import { onLoad, useDraft, usePage, usePageEvents } from '@/platform/pages'
import { useRepeat, type Rhythm } from '@/ui/actions/repeat'
import type { OwnPlace } from '@/ui/maps/own-place'

/** What a page with a map and the panel over it both know. */
export interface Desk {
  /** Why there is nothing to show. */
  failure?: string
  /** The servers can't be reached: what is shown may be old. */
  isCutOff?: boolean
}

/** The record that a page with a map shares with the panel over it: whichever comes first begins it. */
export function useDesk<Known extends Desk>(start: Known): Known {
  const { kept } = usePage()
  return isReactive(kept.desk) ? (kept.desk as Known) : (useDraft(start, 'desk') as Known)
}

/** Somebody taps the panel to try again. */
export const RENEW_EVENT = 'renew'

/** Where the phone is; empty where no receiver finds it. */
export interface DeskPlace {
  lng: number | ''
  lat: number | ''
}

/**
 * Asks for what the panel shows, from where the phone is. In a tent that no satellite reaches, people are called for help,
 * too: what finds no place goes without. As long as nothing comes, `<DeskNote>` says why.
 */
export function useDutyRecord(desk: Desk, own: OwnPlace, load: (here: DeskPlace) => Promise<void>, rhythm: Rhythm) {
  onLoad(() => {
    if (!signedIn()) throw new SignInNeeded()
  })
  // A reload brings the desk back with its last failure.
  desk.failure = ''
  let isWaiting = false
  const record = useRepeat(async () => {
    const here = await own.now()
    isWaiting = !here
    try {
      await load({ lng: here?.longitude ?? '', lat: here?.latitude ?? '' })
      Object.assign(desk, { failure: '', isCutOff: false })
    } catch (error) {
      if (isExpected(error)) desk.failure = reasonOf(error)
      desk.isCutOff = error instanceof HttpFailure
      if (desk.isCutOff) addEventListener('online', record.now, { once: true })
      throw error
    }
  }, rhythm)
  // Under a bridge the first position takes longer than a request waits for it.
  watch(
    () => own.point,
    () => isWaiting && record.now(),
  )
  usePageEvents().on(RENEW_EVENT, () => {
    desk.failure = ''
    return record.now()
  })
  return record
}
