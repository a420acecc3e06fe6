import { onUnmounted, watch } from 'vue'
import { addon } from '@/core/api/addon'
import {
  CALL_POLL_MS,
  fetchTask,
  storeAndAnnounceTask,
  isOnCall,
  excludeFromWatch,
  watchRacesForTasks,
} from '@/core/raceday/duty-watch'
import { inBackground } from '@/core/api/failures'
import { parseList, parseRecord } from '@/core/api/records'
import { setSession } from '@/core/session/session'
import { DOCTOR_KEY, DUTY_RACE_KEY, RACE_CHAT_UNREAD_KEY } from '@/core/storage-keys'
import { toast } from '@/platform/dialogs'
import { events } from '@/platform/events'
import { onReady, onShow, preload, usePage, useSubWindow } from '@/platform/pages'
import { openSettings } from '@/platform/permissions'
import { readStorage, writeStorage } from '@/platform/storage'
import { useScreenOn } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'
import { useLivePosition } from '@/ui/maps/live-position'
import { refreshViolationKinds } from '@/ui/reports/violation-kinds'
import { useActionSender } from './action'
import { usePanelState, useDutyRecord, type SentPosition } from './panel-state'
import { tellTask } from './news'
import { blankTask, type TaskPanelState } from './task'

const blankDuty = {
  ...blankTask,
  /** 0 if the user has no task. */
  no_status: '0',
  /** 2 if the user is away from the post. */
  status_num: '',
  /** 0 if the user hasn't arrived at the post yet. */
  check_in: 1,
  real_name: '',
  personnel: '',
  class: 0,
  per_type: 0,
  medical_identity: 0,
  match_image: '',
}
export type Duty = typeof blankDuty

/** A race at which the user works. */
interface Race {
  id: string
  title: string
}

interface Bench extends TaskPanelState {
  task?: Duty
  races?: Race[]
  /** Number of unread messages in the duty chat. */
  unread: number
}

/** State that the workbench shares with the panel over its map. It survives a reload. */
export const useWorkbenchState = () =>
  usePanelState<Bench>({
    match: String(readStorage(DUTY_RACE_KEY) ?? ''),
    unread: Number(readStorage(RACE_CHAT_UNREAD_KEY)) || 0,
  })

export function chooseRace(bench: Bench, match: string) {
  Object.assign(bench, { match, task: undefined, failure: '' })
  writeStorage(DUTY_RACE_KEY, match)
}

/** Pages that staff may need in a hurry: they are loaded in advance, so that they open offline. */
const OFFLINE_PAGES = ['taskDetail', 'checkIn', 'EmergencyReport', 'reportViolations', 'LeaveApplication']

/** Keeps the workbench up to date for as long as it is open, also under other pages. */
export function useWorkbench() {
  const bench = useWorkbenchState()
  const { open, isOnTop } = usePage()
  const panel = useSubWindow('select')
  const own = useLivePosition()
  useScreenOn()
  onReady(() => {
    OFFLINE_PAGES.forEach(page => void preload(`/pages/my/workbench/${page}`))
    void inBackground(refreshViolationKinds)
  })

  async function loadTask(here: SentPosition) {
    const { match } = bench
    const task = parseRecord(await fetchTask(match, here), blankDuty)
    // The user has chosen another race meanwhile, whose task is loaded by a request of its own.
    if (match !== bench.match) return
    writeStorage(DOCTOR_KEY, task.medical_identity)
    tellTask(bench.task, task)
    bench.task = task
    storeAndAnnounceTask(match, task, { isBenchOpen: true, isSeen: isOnTop() && panel.visible })
    void inBackground(loadUnread)
  }
  const poll = useDutyRecord(bench, own, loadTask, { every: 60, covered: true })
  useRepeat(() => isOnCall(bench.match) && poll.now(), { every: CALL_POLL_MS / 1000, covered: true, later: true })
  onUnmounted(excludeFromWatch(bench))

  async function sendPosition() {
    const here = await own.now()
    if (!here || !bench.match) return
    await addon.trajectory({ match_id: bench.match, lng: here.longitude, lat: here.latitude })
  }
  const trajectory = useRepeat(sendPosition, { every: 180, covered: true })

  async function loadRaces() {
    const rows = parseList(await addon.eventInformation<{ match?: { id: number; title: string } }[]>())
    const races = rows.flatMap(({ match }) => (match ? [{ id: String(match.id), title: match.title }] : []))
    writeStorage('getSliderList', rows)
    bench.races = races
    // The stored race may be over: then the first of the user's present races is chosen.
    const stored = String(readStorage(DUTY_RACE_KEY) ?? '')
    const match = races.find(({ id }) => id === stored)?.id ?? races[0]?.id ?? ''
    if (match === bench.match) void inBackground(loadUnread)
    else chooseRace(bench, match)
    watchRacesForTasks(races.map(({ id }) => id))
  }
  onShow(() => inBackground(loadRaces))

  async function loadUnread() {
    const { match } = bench
    const unread = match ? Number(await addon.getMsgNum<number>({ match_id: match })) : 0
    if (match === bench.match) bench.unread = unread || 0
  }

  watch(
    () => bench.match,
    () => {
      void inBackground(loadUnread)
      void poll.now()
      // Sends the position for the new race at once. If there is none yet, `sendPosition` is still waiting for the
      // first one, and will send that for the new race.
      if (own.point) void trajectory.now()
    },
  )

  useActionSender({
    executed(msg) {
      toast(msg)
      setTimeout(poll.now, 700)
    },
    renew: poll.now,
  })

  watch(
    () => own.isHidden,
    isHidden => isHidden && openSettings(),
  )
  onUnmounted(events.on<{ msgNum: string }>('msgNum', ({ msgNum }) => (bench.unread = Number(msgNum) || 0)))

  return { bench, own, open, poll }
}

/**
 * Returns the function that opens the duty chat. The chat reads the race from the session or, after a reload, from its
 * address.
 */
export function useDutyChat() {
  const bench = useWorkbenchState()
  const { open } = usePage()
  return () => {
    bench.unread = 0
    writeStorage(RACE_CHAT_UNREAD_KEY, 0)
    setSession('match_id', bench.match)
    open('/pages/my/workbench/im/message', { login_type: 'worker', match_id: bench.match })
  }
}
