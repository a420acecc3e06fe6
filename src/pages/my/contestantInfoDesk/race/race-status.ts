import { computed, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { isWorkingOut } from '@/core/session/auth-guard'
import { waitingHelpCall } from '@/core/raceday/field-report-store'
import { parseRecord } from '@/core/api/records'
import { session, signedIn } from '@/core/session/session'
import { openSignIn } from '@/core/account/sign-in'
import { ask } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onShow, useWindow } from '@/platform/pages'
import { useRepeat } from '@/ui/actions/repeat'
import { hasBegun, isStatus, RACE_STATUS, useRace } from './race'

/**
 * Refreshes the status of the calling page's race every minute, and asks the runner to sign in again once their session
 * has ended.
 */
export function useRaceStatus() {
  const { data } = useRace()

  async function renew() {
    try {
      const { game_status } = parseRecord(await addon.matchInfo({ match_id: data.match_id || '' }), { ...data })
      data.game_status = game_status
    } catch (error) {
      // Offline, a race whose start time has passed counts as running.
      if (!(error instanceof HttpFailure) || !hasBegun(data)) throw error
      if (!isStatus(data.game_status, 'over')) data.game_status = RACE_STATUS.running
    }
  }
  useRepeat(renew, { every: 60 })
  useSignInWatch()

  return {
    renew,
    /** Title of the race, as a user may be entered in several. */
    name: computed(() => (isStatus(data.game_status, 'over') ? '比赛已结束：' : '') + data.match_title),
  }
}

/** Asks the runner to sign in again as soon as another phone has signed them out, not only when they call for help. */
function useSignInWatch() {
  const window = useWindow()
  let isAsked = false
  async function check() {
    // If a call for help waits to be sent, its own notice asks the runner to sign in.
    if (signedIn() || !window.visible || isAsked || waitingHelpCall()) return
    isAsked = true
    const content = '登录已失效。重新登录后，SOS和比赛成绩才能送出。'
    if (await ask({ title: '请重新登录', content, confirmText: '去登录', cancelText: '稍后' })) openSignIn()
    isAsked = false
  }
  // Asks at once only during a race or workout: on other pages, the app opens the sign-in by itself.
  watch(
    () => session.vuex_token,
    () => isWorkingOut() && check(),
  )
  onShow(check)
}
