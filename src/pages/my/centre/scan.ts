import { v1 } from '@/core/api/v1'
import { endpointConfig } from '@/core/config'
import { reasonOf, Refusal } from '@/core/api/failures'
import { webPageUrl, showWebPage } from '@/core/content/web-page'
import { openOverlay } from '@/platform/dialogs'
import type { Page } from '@/platform/pages'
import { scan } from '@/platform/scanner'
import { oneAtATime } from '@/ui/actions/guards'

const EVENT_SIGN_IN_PATH = '/pedvia/#/pages/offlineRegistration/index/signIn'

/** Scans a code. The code of an event checks the user in. The code of a door opens it, if the user has a booking. */
export const scanCode = oneAtATime(async ({ open }: Pick<Page, 'open'>) => {
  const text = await scan({ cameraOnly: true })
  if (!text) return
  if (text.includes('offlineEvents')) {
    const [, event] = text.split('?')
    return showWebPage({
      path: webPageUrl(event, endpointConfig.app_url + EVENT_SIGN_IN_PATH),
      title: '签到',
      from: 'APP',
    })
  }
  try {
    await v1.qrcordOpenDoor({ device_id: text })
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const { default: DoorNotice } = await import('./parts/DoorNotice.vue')
    return openOverlay(DoorNotice, { text: reasonOf(error) })
  }
  open('/pages/reserve/open', { id: text })
})
