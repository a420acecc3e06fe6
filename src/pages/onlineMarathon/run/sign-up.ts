import { computed, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { take } from '@/core/records'
import { session } from '@/core/session'
import { HttpFailure, tryLater } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { readLine } from './check-points'

const NOTHING = {
  match: { title: '', poster: '', cate: { type: 0 } },
  group: { title: '', km: 0 as number | string, pass_standard: '', line_data: '', line_address: '' },
  /** 1: the distance may be covered over several runs. */
  finish_type: 0,
  user_kilometer: 0 as number | string,
}
export type SignUp = typeof NOTHING

const LATEST = 'latestSignUp'

export function readSignUp(data: unknown): SignUp {
  const signUp = take(data, NOTHING)
  return { ...signUp, match: take(signUp.match, NOTHING.match), group: take(signUp.group, NOTHING.group) }
}

/**
 * What the runner has entered. A start without a network knows it from the last time, and it is asked for until it is
 * there: without it nobody can tell whether a run is complete.
 */
export function useSignUp(matchId: string) {
  const whose = `${matchId} ${session.vuex_user.id}`
  const known = readStorage<SignUp & { whose: string }>(LATEST)
  const data = shallowRef<SignUp | undefined>(known?.whose === whose ? known : undefined)

  async function ask(): Promise<void> {
    try {
      data.value = readSignUp(await addon.signSuccess({ match_id: matchId }))
      writeStorage(LATEST, { ...data.value, whose })
    } catch (error) {
      if (!(error instanceof HttpFailure)) throw error
      await new Promise(resolve => tryLater(() => resolve(undefined)))
      return ask()
    }
  }

  const group = computed(() => data.value?.group)
  return {
    /** Settles when it is there. */
    ask,
    data,
    /** In kilometres; 0 while nobody knows. */
    alldistance: computed(() => Number(group.value?.km) || 0),
    isCumulative: computed(() => Number(data.value?.finish_type) === 1),
    /** Kilometres of earlier runs. */
    credited: computed(() => Number(data.value?.user_kilometer) || 0),
    route: computed(() => readLine(group.value?.line_data)),
    standard: computed(() => String(group.value?.pass_standard ?? '')),
  }
}
