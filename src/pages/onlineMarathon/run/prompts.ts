import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import type { StoredRun } from '@/core/runs/stored'
import { updateUser, session } from '@/core/session/session'
import { playOnce } from '@/platform/sound'
import { oneAtATime } from '@/ui/actions/guards'
import { nearestOnRoute, type Point } from '@/ui/maps/geometry'
import type { RunKind } from './kinds'

const OFF_ROUTE_M = 20

/** Announcements during a run. Only iPhones make them. Texts are read aloud one after the other. */
export function usePrompts({ isIphone }: RunKind, run: StoredRun) {
  let said = Promise.resolve<unknown>(undefined)
  let kilometresSaid = Math.floor(run.distance)

  const play = async (name: string) => {
    if (isIphone) await playOnce(`/static/sport/${name}.wav`)
  }

  function say(title: string) {
    if (!isIphone || !title) return
    const reader = session.vuex_user.reader ?? { readerID: 0, switch: true }
    if (!session.vuex_user.reader) updateUser({ reader })
    const spoken = inBackground(() => v1.createVoice<{ filename: string }>({ title, per: reader.readerID, spd: 5 }))
    said = said.then(async () => {
      const { filename } = (await spoken) ?? {}
      if (filename) await playOnce(filename)
    })
  }

  const playWeakSignal = oneAtATime(() => play('gps_weak'), 30_000)
  const playOffRoute = oneAtATime(() => play('off_navigation'), 15_000)

  return {
    say,
    /** Announces a full kilometre, once. */
    kilometres() {
      const kilometres = Math.floor(run.distance)
      if (kilometres === kilometresSaid) return
      kilometresSaid = kilometres
      say(`你已经完成${kilometres}公里，用时${Math.floor(run.time / 60)}分钟${run.time % 60}秒`)
    },
    /** Announces that the event's distance is reached. A kilometre that ends there isn't announced, too. */
    finish() {
      kilometresSaid = Math.floor(run.distance)
      void play('game_over')
    },
    /** Warns of a weak signal, but not at the start: phones need some seconds to find their position. */
    weakSignal() {
      if (run.time > 10) void playWeakSignal()
    },
    /** Warns a runner who has left the route. */
    checkRoute(place: Point, route: readonly Point[]) {
      if (isIphone && route.length && nearestOnRoute(place, route).metres > OFF_ROUTE_M) void playOffRoute()
    },
  }
}
