import { watch } from 'vue'
import { sweepFiles } from '@/platform/file-room'
import { readFigures } from '@/platform/figures'
import { keepApp } from '@/platform/keeper'
import { preparePositions } from '@/platform/location'
import { preload } from '@/platform/pages'
import { leadReaders } from '@/platform/reading'
import { readStorage, watchStorage } from '@/platform/storage'
import { inFront } from './app'
import { keepPeopleApart } from './belongings'
import { chat } from './chat'
import { routes } from './routes'
import { sendEndedRuns } from './runs/unfinished'
import { session, signedIn } from './session'
import { keepShop } from './shop'
import { update } from './update'

/** These pages are fetched ahead: somebody goes out of the network and begins to run there. */
const WORKOUTS = ['runStart', 'runStartAndroid', 'treadmill', 'foot'].map(name => `/pages/sport/${name}`)

/** What the first page need not wait for. */
export async function settleIn() {
  keepPeopleApart()
  leadReaders()
  readFigures()
  keepShop()
  // One connection, while somebody who is signed in has the app in front.
  watch(
    [inFront, () => session.vuex_token],
    ([front, token], [, before]) => {
      chat.close()
      // What waits for one person is no news for the next.
      if (token !== before) chat.closeRedDot()
      if (front && token) chat.start()
    },
    { immediate: true },
  )
  prepareOffline().catch(() => {})
  void sweepFiles()
  // Runs that were ended: not everybody comes to the home tab, and an event may end meanwhile. A page that opens with
  // such a run sends it itself.
  watch(
    () => session.vuex_token,
    () => signedIn() && void sendEndedRuns(),
    { immediate: true },
  )
  // What was trained without a network may arrive now.
  if (readStorage('results')) void import('./results')
  if (readStorage('raceFinishes')) void import('./race-finishes')
  // Somebody on duty is asked for on every page, also where they have begun it in another tab.
  const watchDuty = () => void (readStorage('dutyWatch') && import('./duty-watch'))
  watchStorage('dutyWatch', watchDuty)
  watchDuty()
  void update.update()
}

/** The other tabs then open at once, and runs begin and find their way, even when the network is gone. */
async function prepareOffline() {
  const tabs = routes.filter(({ tab }) => tab).map(({ path }) => `/${path}`)
  const haveCome = await Promise.all([...tabs, ...WORKOUTS].map(preload))
  await preparePositions()
  await keepApp(haveCome.every(Boolean))
}
