import { ask } from '@/platform/dialogs'
import { getLocation, locationPermission } from '@/platform/location'
import type { PageNavigation } from '@/platform/pages'
import { askForMotion } from '@/platform/sensors'
import { readStorage, writeStorage } from '@/platform/storage'
import { os } from '@/platform/system'
import type { WorkoutKind } from './kinds'

const NOTICE = {
  title: '友情提醒',
  content: '运动时请让屏幕亮着，并停留在app里：锁屏或切换到别的应用后，无法记录您的运动轨迹。',
  showCancel: false,
}

const TREADMILL_PAGE = '/pages/sport/treadmill'
/** How long a workout waits until the user has allowed the position. */
const ANSWER_WAIT_MS = 10_000
const runPage = () => `/pages/sport/${os() === 'android' ? 'runStartAndroid' : 'runStart'}`

/** Opens the treadmill page, which only counts steps. iPhones ask for the permission to do so only during a tap. */
export function startOnTreadmill(MusicListId: string | undefined, { open }: PageNavigation) {
  askForMotion()
  open(TREADMILL_PAGE, { MusicListId })
}

/** Opens the page that records a workout. On Android, first shows a notice, only once, and asks for the position. */
export async function startWorkout(kind: WorkoutKind['name'], MusicListId: string, { open }: PageNavigation) {
  askForMotion()
  if (os() === 'android') {
    if (!readStorage('sportsFirst')) {
      writeStorage('sportsFirst', true)
      await ask(NOTICE)
    }
    // Start whatever the answer is: without positions, the workout still has its time. Some browsers never show the
    // question, so nobody answers it.
    const timeout = new Promise(go => setTimeout(go, ANSWER_WAIT_MS))
    if ((await locationPermission()) === 'prompt') await Promise.race([getLocation().catch(() => {}), timeout])
  }
  open(runPage(), { model: `开始${kind}`, MusicListId })
}
