import { api } from '@/core/api/v1'
import { endpointConfig } from '@/core/config'
import { accepted } from '@/core/reply'
import { addressAbout, showWebPage } from '@/core/web-page'
import { lay } from '@/platform/dialogs'
import { open } from '@/platform/pages'
import { scan } from '@/platform/scanner'
import { once } from '@/ui/guards'

const SIGN_IN = '/pedvia/#/pages/offlineRegistration/index/signIn'

/** Reads a code at an event, where it signs its user in, or on a door that a booking opens. */
export const scanCode = once(async () => {
  const text = await scan({ cameraOnly: true })
  if (!text) return
  if (text.includes('offlineEvents')) {
    const [, event] = text.split('?')
    return showWebPage({ path: addressAbout(event, endpointConfig.app_url + SIGN_IN), title: '签到', from: 'APP' })
  }
  const { data: reply } = await api.qrcordOpenDoor(text)
  if (accepted(reply)) return open('/pages/reserve/open', { id: text })
  const { default: DoorNotice } = await import('./parts/DoorNotice.vue')
  await lay(DoorNotice, { text: reply.msg })
})
