import { isReactive, watch } from 'vue'
import { isExpected, reasonOf, SignInNeeded } from '@/core/api/failures'
import { signedIn } from '@/core/session/session'
import { HttpFailure } from '@/platform/http'
import { onLoad, useDraft, usePage, usePageEvents } from '@/platform/pages'
import { useRepeat, type RepeatInterval } from '@/ui/actions/repeat'
import type { LivePosition } from '@/ui/maps/live-position'

/** State that a page with a map shares with the panel over it. */
export interface PanelState {
  /** Why the last loading failed; empty if it didn't. */
  failure?: string
  /** The servers can't be reached: what is shown may be old. */
  isCutOff?: boolean
}

/**
 * The state that a page with a map shares with the panel over it. The first of the two to call this creates the state,
 * from `start`.
 */
export function usePanelState<Known extends PanelState>(start: Known): Known {
  const { kept } = usePage()
  // Phones have stored the state under the name `desk`.
  return isReactive(kept.desk) ? (kept.desk as Known) : (useDraft(start, 'desk') as Known)
}

/** Sent by the panel over the map when the user taps it after a failure, to load its record again. */
export const RENEW_EVENT = 'renew'

/** The phone's position; empty if it can't be found. */
export interface SentPosition {
  lng: number | ''
  lat: number | ''
}

/**
 * At regular intervals, loads the record that the panel shows, and sends the phone's position with the request. If the
 * position can't be found, as in a tent, the request is sent without it: staff must get calls for help there, too.
 * Until there is a record, `<PanelNote>` says why it is missing.
 */
export function useDutyRecord(
  panel: PanelState,
  own: LivePosition,
  load: (here: SentPosition) => Promise<void>,
  rhythm: RepeatInterval,
) {
  onLoad(() => {
    if (!signedIn()) throw new SignInNeeded()
  })
  // After a reload, the stored state still has the last failure.
  panel.failure = ''
  let isWaiting = false
  const record = useRepeat(async () => {
    const here = await own.now()
    isWaiting = !here
    try {
      await load({ lng: here?.longitude ?? '', lat: here?.latitude ?? '' })
      Object.assign(panel, { failure: '', isCutOff: false })
    } catch (error) {
      if (isExpected(error)) panel.failure = reasonOf(error)
      panel.isCutOff = error instanceof HttpFailure
      if (panel.isCutOff) addEventListener('online', record.now, { once: true })
      throw error
    }
  }, rhythm)
  // If the last request was sent without a position, loads the record again once the first position arrives.
  watch(
    () => own.point,
    () => isWaiting && record.now(),
  )
  usePageEvents().on(RENEW_EVENT, () => {
    panel.failure = ''
    return record.now()
  })
  return record
}
