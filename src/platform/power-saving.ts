import { askPhone, hasLocalServers } from './stand-in'
import { readStorage, writeStorage } from './storage'

const EXEMPT = 'powerSavingExempt'

/** Browsers open none of the phone's settings for it. */
export const hasPowerSettings = hasLocalServers

/** Whether the phone lets the app work on while it saves power, as far as that can be changed. */
export const isExemptFromPowerSaving = () => !hasPowerSettings || !!readStorage<boolean>(EXEMPT)

export async function askForExemption() {
  const answer = await askPhone('省电设置', ['允许后台运行', '不允许'])
  if (answer === 0) writeStorage(EXEMPT, true)
}
