import { computed, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { blankIfRefused, parseRecord } from '@/core/api/records'
import { session } from '@/core/session/session'
import { HttpFailure, tryLater } from '@/platform/http'
import { onReturn, onUnload } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { oneAtATime } from '@/ui/actions/guards'
import { readLine } from './check-points'

const BLANK_ENTRY = {
  match: { title: '', poster: '' },
  group: { title: '', km: 0 as number | string, pass_standard: '', line_data: '', line_address: '' },
  /** 1: the distance may be covered over several runs. */
  finish_type: 0,
  user_kilometer: 0 as number | string,
  /** 1: the user has finished already. */
  user_finish: 0 as number | string,
}
export type RunnerEntry = typeof BLANK_ENTRY

const LATEST_KEY = 'latestSignUp'

export function parseRunnerEntry(data: unknown): RunnerEntry {
  const entry = parseRecord(data, BLANK_ENTRY)
  return {
    ...entry,
    match: parseRecord(entry.match, BLANK_ENTRY.match),
    group: parseRecord(entry.group, BLANK_ENTRY.group),
  }
}

export async function hasFinished(match_id: string) {
  const { user_finish } = await blankIfRefused(addon.omMatchDetail({ match_id }), { user_finish: 0 })
  return Number(user_finish) === 1
}

/**
 * The runner's entry. A run that starts offline uses the one stored last time, and the request is repeated until it
 * succeeds: without the entry, nobody can tell whether the run is complete.
 */
export function useRunnerEntry(matchId: string) {
  const whose = () => `${matchId} ${session.vuex_user.id}`
  const known = readStorage<RunnerEntry & { whose: string }>(LATEST_KEY)
  const data = shallowRef<RunnerEntry | undefined>(known?.whose === whose() ? known : undefined)

  let isOpen = true
  onUnload(() => (isOpen = false))

  const ask = oneAtATime(async () => {
    while (isOpen) {
      try {
        const [entry, finish] = await Promise.all([addon.signSuccess({ match_id: matchId }), hasFinished(matchId)])
        data.value = { ...parseRunnerEntry(entry), user_finish: Number(finish) }
        return writeStorage(LATEST_KEY, { ...data.value, whose: whose() })
      } catch (error) {
        if (!(error instanceof HttpFailure)) throw error
        await new Promise<void>(resolve => tryLater(resolve))
      }
    }
  })
  // Load the entry again if it is missing: the user may have left this page to sign in.
  onReturn(() => {
    if (!data.value) void ask()
  })

  const group = computed(() => data.value?.group)
  return {
    ask,
    data,
    /** The event's distance in kilometres; 0 until it is known. */
    alldistance: computed(() => Number(group.value?.km) || 0),
    isCumulative: computed(() => Number(data.value?.finish_type) === 1),
    /** Kilometres of earlier runs. */
    credited: computed(() => Number(data.value?.user_kilometer) || 0),
    /** Whether the runner has finished the event. Ending a run then needs no warning, and a later run wins no medal. */
    hasFinished: computed(() => Number(data.value?.user_finish) === 1),
    route: computed(() => readLine(group.value?.line_data)),
    standard: computed(() => String(group.value?.pass_standard ?? '')),
  }
}
