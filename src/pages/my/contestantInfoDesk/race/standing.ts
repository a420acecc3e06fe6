import { computed, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { isWorkingOut } from '@/core/entrance'
import { waitingCall } from '@/core/field-report-store'
import { take } from '@/core/records'
import { session, signedIn } from '@/core/session'
import { openSignIn } from '@/core/sign-in'
import { ask } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onShow, useWindow } from '@/platform/pages'
import { useRepeat } from '@/ui/actions/repeat'
import { hasBegun, isStatus, STATUS, useRace } from './race'

/** Asks every minute how the race of the calling page stands, and says at once when its runner is signed out. */
export function useStanding() {
  const { data } = useRace()

  async function renew() {
    try {
      const { game_status } = take(await addon.matchInfo({ match_id: data.match_id || '' }), { ...data })
      data.game_status = game_status
    } catch (error) {
      // Where no network reaches, the clock knows that it has begun.
      if (!(error instanceof HttpFailure) || !hasBegun(data)) throw error
      if (!isStatus(data.game_status, 'over')) data.game_status = STATUS.running
    }
  }
  useRepeat(renew, { every: 60 })
  useSignInWatch()

  return {
    renew,
    /** Which race it is: somebody may be entered in several. */
    name: computed(() => (isStatus(data.game_status, 'over') ? '比赛已结束：' : '') + data.match_title),
  }
}

/** Who is signed out by another phone would learn it when they call for help. */
function useSignInWatch() {
  const window = useWindow()
  let isAsked = false
  async function check() {
    // A call that waits says the same.
    if (signedIn() || !window.visible || isAsked || waitingCall()) return
    isAsked = true
    const content = '登录已失效。重新登录后，SOS和比赛成绩才能送出。'
    if (await ask({ title: '请重新登录', content, confirmText: '去登录', cancelText: '稍后' })) openSignIn()
    isAsked = false
  }
  // Whoever isn't running is led to the sign-in unasked.
  watch(
    () => session.vuex_token,
    () => isWorkingOut() && check(),
  )
  onShow(check)
}
