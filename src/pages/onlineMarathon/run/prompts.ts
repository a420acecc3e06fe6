import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { updateUser, session } from '@/core/session/session'
import { playOnce } from '@/platform/sound'
import { oneAtATime } from '@/ui/actions/guards'

const playSound = (name: string) => playOnce(`/static/sport/${name}.wav`)

/** Announcements during a run on an iPhone. Texts are read aloud one after the other. */
export function usePrompts() {
  let said = Promise.resolve<unknown>(undefined)

  return {
    say(title: string) {
      const reader = session.vuex_user.reader ?? { readerID: 0, switch: true }
      if (!session.vuex_user.reader) updateUser({ reader })
      const spoken = inBackground(() => v1.createVoice<{ filename: string }>({ title, per: reader.readerID, spd: 5 }))
      said = said.then(async () => {
        const { filename } = (await spoken) ?? {}
        if (filename) await playOnce(filename)
      })
    },
    weakSignal: oneAtATime(() => playSound('gps_weak'), 30_000),
    offRoute: oneAtATime(() => playSound('off_navigation'), 15_000),
    complete: () => playSound('game_over'),
  }
}
