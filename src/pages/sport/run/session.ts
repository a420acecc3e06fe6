import { computed, reactive, ref, shallowRef } from 'vue'
import { reasonOf, Refusal } from '@/core/failures'
import { lookUp } from '@/core/look-up'
import { keepWorkout } from '@/core/runs/workout'
import { session } from '@/core/session'
import { fetchUser } from '@/core/sign-in'
import { busy } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReady, onShow, usePage, usePageEvents } from '@/platform/pages'
import { playOnce } from '@/platform/sound'
import { useScreenOn } from '@/platform/system'
import { useCountIn } from '@/ui/runs/count-in'
import { once } from '@/ui/actions/guards'
import { clockText, passedSeconds, useRunClock } from '@/ui/runs/run-clock'
import { useSignal } from '@/ui/runs/signal'
import type { Point } from '@/ui/runs/track'
import { KINDS } from '../kinds'
import { heights, useAltitude } from './altitude'
import { takeFigures } from './figures'
import { readGoal } from './goal'
import { useMusic } from './music'
import { noteMeasured, useRun } from './run'
import type { UseSampling } from './sampling'
import { useSaving } from './save'
import { useVoice } from './voice'

/** A workout from the count-in to its end, however its positions are had. */
export function useRunSession(useSampling: UseSampling) {
  const { query, open, relaunch } = usePage()
  const kind = KINDS.find(({ name }) => query.model === `开始${name}`) ?? KINDS[0]

  const run = useRun()
  const workout = keepWorkout(() => {
    if (run.countdown !== 5) return undefined
    const clock = { passed: passedSeconds(run.clock) * 1000 }
    return { kilometres: Number(run.distanceNum), run: { ...run, paused: true, locked: false, clock } }
  })
  const uploadTime = ref(passedSeconds(run.clock))
  const pageEvents = usePageEvents()
  const music = useMusic(query.MusicListId === 'null' ? undefined : query.MusicListId)
  const voice = useVoice(run, music)
  const signal = useSignal(() => void voice.talkspeak('weakSignal'))
  const askAltitude = useAltitude(run.altitude)
  /** Where the map looks. */
  const centre = shallowRef<Point | undefined>(run.track.at(-1))

  const sampling = useSampling(run, kind.countsSteps, {
    fix(accuracy, point) {
      signal.hear(accuracy)
      if (!point) return
      centre.value ??= point
      void askAltitude(point)
    },
    figures(data) {
      const words = takeFigures(run, data)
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
    noteMeasured(run)
    clock.start()
    sampling.start()
  }
  const countIn = useCountIn(run, {
    begin() {
      go()
      voice.getVoiceSeting()
    },
    async gone() {
      await playOnce(`/static/sport/video/${kind.prompt}`)
      await voice.talkspeak('care')
    },
  })

  useScreenOn()
  let wasInSettings = false
  onReady(() => {
    if (run.countdown !== 5) return void countIn()
    // A reload: the time went on meanwhile.
    voice.getVoiceSeting()
    if (run.paused) return
    go()
    music.goOn()
  })
  onShow(() => {
    run.goal = readGoal(session.vuex_user.sportCustom) ?? run.goal
    if (wasInSettings) voice.getVoiceSeting()
    wasInSettings = false
  })

  /** Pause and go on lie in the same place: the second tap of a hurried finger is not meant for the other. */
  const press = once((act: () => void) => act(), 500)

  const saveWorkout = useSaving(run, kind, workout.end)
  /** Why the workout has not ended, for the runner to decide whether they go on or leave. */
  const obstacle = reactive({ shown: false, words: '', isRefusal: false })
  const halt = (words: string, isRefusal = false) => Object.assign(obstacle, { shown: true, words, isRefusal })

  const isTooShort = () => !(Number(run.distanceNum) > 0)
  const TOO_SHORT = '距离过短,现在结束将无法保存'

  async function save() {
    // That needs no network.
    if (!run.waiting.length && isTooShort()) return halt(TOO_SHORT)
    const done = busy('正在保存')
    try {
      // A session may have lapsed on the way. Who signs in anew finds the workout as it was.
      await lookUp(fetchUser)
      // What the network did not take on the way belongs to the distance.
      if (!(await sampling.settle())) throw new HttpFailure('request:fail 网络连接失败')
      if (isTooShort()) return halt(TOO_SHORT)
      music.stop()
      await saveWorkout(uploadTime.value)
    } catch (error) {
      const words = error instanceof HttpFailure ? error.reason : error instanceof Refusal && reasonOf(error)
      if (!words) throw error
      halt(`${words}\n这次运动还没有保存。退出后它留在手机里，下次可以继续。`, true)
    } finally {
      done()
    }
  }

  return {
    run,
    kind,
    uploadTime,
    music,
    signal,
    obstacle,
    centre,
    tellDashboard,
    async getControl() {
      const here = await sampling.locate().catch(() => undefined)
      if (here) centre.value = { latitude: here.latitude, longitude: here.longitude }
    },
    tiles: computed(() => {
      const [altitude, climb, descent] = heights(run.altitude)
      return [
        { title: '当前配速', value: run.pace },
        { title: '用时', value: clockText(uploadTime.value) },
        { title: '消耗(千卡)', value: run.calories },
        { title: '海拔(米)', value: altitude },
        { title: '累计上升(米)', value: climb },
        { title: '累计下降(米)', value: descent },
      ]
    }),
    runStop: () =>
      press(() => {
        run.paused = true
        clock.stop()
        sampling.pause()
        signal.rest()
        music.pause()
        void voice.talkspeak('paused')
      }),
    stopOver: () =>
      press(() => {
        run.paused = false
        go()
        music.resume()
        void voice.talkspeak('goesOn')
      }),
    end: once(save),
    quit() {
      // What is too short to be saved is over.
      if (!obstacle.isRefusal) workout.end()
      relaunch('/pages/sport/AIClass')
    },
    openSettings() {
      wasInSettings = true
      music.stop()
      open('/pages/sport/runSetting')
    },
    openMusic() {
      open('/pages/sport/settingMusic', { musicList: query.MusicListId, player: music.isPlaying() })
    },
  }
}
export type RunSession = ReturnType<typeof useRunSession>
