import { v1 } from '@/core/api/v1'
import { endpointConfig } from '@/core/config'
import { reasonOf, Refusal } from '@/core/failures'
import { addressAbout, showWebPage } from '@/core/web-page'
import { lay } from '@/platform/dialogs'
import type { Page } from '@/platform/pages'
import { scan } from '@/platform/scanner'
import { oneAtATime } from '@/ui/actions/guards'

const SIGN_IN = '/pedvia/#/pages/offlineRegistration/index/signIn'

/** Reads a code at an event, where it signs its user in, or on a door that a booking opens. */
export const scanCode = oneAtATime(async ({ open }: Pick<Page, 'open'>) => {
  const text = await scan({ cameraOnly: true })
  if (!text) return
  if (text.includes('offlineEvents')) {
    const [, event] = text.split('?')
    return showWebPage({ path: addressAbout(event, endpointConfig.app_url + SIGN_IN), title: '签到', from: 'APP' })
  }
  try {
    await v1.qrcordOpenDoor({ device_id: text })
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    const { default: DoorNotice } = await import('./parts/DoorNotice.vue')
    return lay(DoorNotice, { text: reasonOf(error) })
  }
  open('/pages/reserve/open', { id: text })
})
