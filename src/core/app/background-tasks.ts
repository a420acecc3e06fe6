import { watch } from 'vue'
import { deleteOldUnusedFiles } from '@/platform/file-cleanup'
import { tryLater } from '@/platform/http'
import { normalizeNumberInput } from '@/platform/number-input'
import { cacheApp } from '@/platform/offline'
import { loadCoordinateConverter } from '@/platform/location'
import { preload } from '@/platform/pages'
import { manageFocus } from '@/platform/focus'
import { readStorage, watchStorage } from '@/platform/storage'
import { isAppVisible } from './app'
import { clearDataOnUserChange } from './user-data'
import { chat } from '../chat/chat'
import { routes } from '../routes'
import { sendEndedRuns } from '../runs/unfinished'
import { session, signedIn } from '../session/session'
import { syncShop } from '../shop'
import { DUTY_WATCH_KEY } from '../storage-keys'
// Sends trainings, race finishes and reports from a time without a network.
import './unsent'
import { update } from './update'

/** Pages that are loaded ahead, as users may begin a run where there is no network. */
const WORKOUT_PAGES = ['runStart', 'runStartAndroid', 'treadmill', 'foot'].map(name => `/pages/sport/${name}`)

/** Starts everything that the first page need not wait for. */
export async function startBackgroundTasks() {
  clearDataOnUserChange()
  manageFocus()
  normalizeNumberInput()
  syncShop()
  // The chat is connected only while a user is signed in and the app is on the screen.
  watch(
    [isAppVisible, () => session.vuex_token],
    ([front, token], [, before]) => {
      chat.close()
      // Clears the red dot, as it was for the last user's notices.
      if (token !== before) chat.closeRedDot()
      if (front && token) chat.start()
    },
    { immediate: true },
  )
  prepareOffline().catch(() => {})
  void deleteOldUnusedFiles()
  // Sends ended runs. The home tab does so as well, but the event may be over before the user opens that tab. If the
  // app was reloaded on the page of an ended run, that page sends the run.
  watch(
    () => session.vuex_token,
    () => signedIn() && void sendEndedRuns(),
    { immediate: true },
  )
  // Users on duty are told of tasks on every page, also if their duty has begun in another tab.
  // If the network fails, this is tried again: after a release, the phone doesn't have the file yet.
  const watchDuty = () => {
    if (readStorage(DUTY_WATCH_KEY)) import('../raceday/duty-watch').catch(() => tryLater(watchDuty))
  }
  watchStorage(DUTY_WATCH_KEY, watchDuty)
  watchDuty()
  void update.update()
}

/** Loads the tabs and all that workouts need, so that both open at once, even without a network. */
async function prepareOffline() {
  const tabs = routes.filter(({ tab }) => tab).map(({ path }) => `/${path}`)
  const haveCome = await Promise.all([...tabs, ...WORKOUT_PAGES].map(preload))
  await loadCoordinateConverter()
  await cacheApp(haveCome.every(Boolean))
}
