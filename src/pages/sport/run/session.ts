import { ref, shallowRef } from 'vue'
import { setMeasuredWorkout } from '@/core/runs/measuring'
import { useWorkout } from '@/core/results/workout'
import { session } from '@/core/session/session'
import { busy } from '@/platform/dialogs'
import { MAX_ERROR_M } from '@/platform/location'
import { onReady, onShow, usePage, usePageEvents } from '@/platform/pages'
import { playOnce } from '@/platform/sound'
import { useScreenOn } from '@/platform/system'
import { isCountingDown, useStartCountdown } from '@/ui/runs/start-countdown'
import { oneAtATime } from '@/ui/actions/guards'
import { clockText, passedSeconds, useRunClock } from '@/ui/runs/run-clock'
import { useSignal } from '@/ui/runs/signal'
import type { Point } from '@/ui/maps/geometry'
import { WORKOUT_KINDS } from '../kinds'
import { useAltitude } from './altitude'
import { updateFigures } from './figures'
import { readGoal } from './goal'
import { useMusic } from './music'
import { useRun } from './run'
import type { UseSampling } from './sampling'
import { useAnnouncements } from './announcements'

const SPORT_TAB = '/pages/sport/AIClass'

/**
 * A workout from the countdown to its end. `useSampling` finds its positions: it is `usePositionWatch` or
 * `usePhoneSampler`.
 */
export function useRunSession(useSampling: UseSampling) {
  const { query, open, replace, relaunch } = usePage()
  const kind = WORKOUT_KINDS.find(({ name }) => query.model === `开始${name}`) ?? WORKOUT_KINDS[0]

  const run = useRun()
  const toTab = () => relaunch(SPORT_TAB)
  const workout = useWorkout(
    () => {
      const clock = { passed: passedSeconds(run.clock) * 1000 }
      return isCountingDown(run) ? undefined : { ...run, paused: true, locked: false, clock }
    },
    {
      show(saved, { name: title }) {
        const result = { id: saved?.id, type: kind.plate, title }
        if (!saved?.id) toTab()
        else if (query.type) replace('/pages/SportsRoute/sportend', { ...result, cardId: query.cardId })
        else replace('/pages/sport/sportOver', result)
      },
      next: SPORT_TAB,
      leave: toTab,
    },
  )
  /** The seconds on the run's clock. */
  const uploadTime = ref(passedSeconds(run.clock))
  const pageEvents = usePageEvents()
  const music = useMusic(query.MusicListId === 'null' ? undefined : query.MusicListId)
  const voice = useAnnouncements(run, music)
  const signal = useSignal(() => void voice.talkspeak('weakSignal'), { maxErrorM: MAX_ERROR_M })
  const askAltitude = useAltitude(run)
  /** Centre of the map. */
  const centre = shallowRef<Point | undefined>(run.track.at(-1))

  const sampling = useSampling(run, kind.countsSteps, {
    fix(accuracy, point) {
      signal.hear(accuracy)
      if (!point) return
      centre.value ??= point
      void askAltitude(point)
    },
    figures(data) {
      const words = updateFigures(run, data)
      centre.value = run.track.at(-1) ?? centre.value
      if (words) void voice.TextToVoice(words)
    },
  })

  const clock = useRunClock(run.clock, () => {
    uploadTime.value = passedSeconds(run.clock)
    tellDashboard()
  })
  function tellDashboard() {
    const time = clockText(uploadTime.value)
    pageEvents.emit('SportMsg', { time, speed: run.pace, distance: run.distanceNum })
  }

  function go() {
    setMeasuredWorkout(run)
    clock.start()
    sampling.start()
  }
  const startCountdown = useStartCountdown(run, {
    begin: go,
    async gone() {
      await playOnce(`/static/sport/video/${kind.prompt}`)
      await voice.talkspeak('care')
    },
  })

  useScreenOn()
  onReady(() => {
    if (isCountingDown(run)) return void startCountdown()
    if (run.paused) return
    // After a reload, the workout continues. Its clock has counted the time in between.
    go()
    music.goOn()
  })
  /**
   * Whether to read the voice settings: when the page opens, and when the user comes back from them. Not on every
   * return, as the wait for the next sight then begins anew.
   */
  let readsSettings = true
  onShow(() => {
    run.goal = readGoal(session.vuex_user.sportCustom) ?? run.goal
    if (readsSettings) voice.getVoiceSeting()
    readsSettings = false
  })

  /** The buttons to pause and to continue lie in the same place: a double tap must not press both. */
  const press = oneAtATime((act: () => void) => act(), 500)

  async function end() {
    const done = busy('正在保存')
    // First send the positions that are still waiting, as they belong to the distance.
    await sampling.settle().finally(done)
    await workout.end()
  }

  return {
    run,
    kind,
    uploadTime,
    music,
    signal,
    centre,
    tellDashboard,
    /** Moves the map to where the phone is. */
    async getControl() {
      const here = await sampling.locate().catch(() => undefined)
      if (here) centre.value = { latitude: here.latitude, longitude: here.longitude }
    },
    pause: () =>
      press(() => {
        run.paused = true
        clock.stop()
        sampling.pause()
        signal.rest()
        music.pause()
        void voice.talkspeak('paused')
      }),
    resume: () =>
      press(() => {
        run.paused = false
        go()
        music.resume()
        void voice.talkspeak('goesOn')
      }),
    end: oneAtATime(end),
    openSettings() {
      readsSettings = true
      music.stop()
      open('/pages/sport/runSetting')
    },
    openMusic() {
      open('/pages/sport/settingMusic', { musicList: query.MusicListId, player: music.isPlaying() })
    },
  }
}
export type RunSession = ReturnType<typeof useRunSession>
