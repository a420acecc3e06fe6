import { computed, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { orBlank, take } from '@/core/records'
import { session } from '@/core/session'
import { HttpFailure, tryLater } from '@/platform/http'
import { onReturn, onUnload } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { oneAtATime } from '@/ui/actions/guards'
import { readLine } from './check-points'

const NOTHING = {
  match: { title: '', poster: '' },
  group: { title: '', km: 0 as number | string, pass_standard: '', line_data: '', line_address: '' },
  /** 1: the distance may be covered over several runs. */
  finish_type: 0,
  user_kilometer: 0 as number | string,
  /** 1: they have finished already. */
  user_finish: 0 as number | string,
}
export type SignUp = typeof NOTHING

const LATEST = 'latestSignUp'

export function readSignUp(data: unknown): SignUp {
  const signUp = take(data, NOTHING)
  return { ...signUp, match: take(signUp.match, NOTHING.match), group: take(signUp.group, NOTHING.group) }
}

export async function hasFinished(match_id: string) {
  const { user_finish } = await orBlank(addon.omMatchDetail({ match_id }), { user_finish: 0 })
  return Number(user_finish) === 1
}

/**
 * What the runner has entered. A start without a network knows it from the last time, and it is asked for until it is
 * there: without it nobody can tell whether a run is complete.
 */
export function useSignUp(matchId: string) {
  const whose = () => `${matchId} ${session.vuex_user.id}`
  const known = readStorage<SignUp & { whose: string }>(LATEST)
  const data = shallowRef<SignUp | undefined>(known?.whose === whose() ? known : undefined)

  let isOpen = true
  onUnload(() => (isOpen = false))

  const ask = oneAtATime(async () => {
    while (isOpen) {
      try {
        const [signUp, finish] = await Promise.all([addon.signSuccess({ match_id: matchId }), hasFinished(matchId)])
        data.value = { ...readSignUp(signUp), user_finish: Number(finish) }
        return writeStorage(LATEST, { ...data.value, whose: whose() })
      } catch (error) {
        if (!(error instanceof HttpFailure)) throw error
        await new Promise<void>(resolve => tryLater(resolve))
      }
    }
  })
  // Somebody may have been away to sign in.
  onReturn(() => {
    if (!data.value) void ask()
  })

  const group = computed(() => data.value?.group)
  return {
    ask,
    data,
    /** In kilometres; 0 while nobody knows. */
    alldistance: computed(() => Number(group.value?.km) || 0),
    isCumulative: computed(() => Number(data.value?.finish_type) === 1),
    /** Kilometres of earlier runs. */
    credited: computed(() => Number(data.value?.user_kilometer) || 0),
    /** Nothing that they run now can take the finish from them, nor win it again. */
    hasFinished: computed(() => Number(data.value?.user_finish) === 1),
    route: computed(() => readLine(group.value?.line_data)),
    standard: computed(() => String(group.value?.pass_standard ?? '')),
  }
}
