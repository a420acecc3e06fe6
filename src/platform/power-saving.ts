import { hasMockServer, simulatePhone } from './mock-phone'
import { readStorage, writeStorage } from './storage'

const EXEMPT_KEY = 'powerSavingExempt'

/** No browser can open the phone's settings for saving power: there is only a sample, with the mock server. */
export const hasPowerSettings = hasMockServer

/** Whether the app keeps running while the phone saves power. Also true if the user can't change that. */
export const isExemptFromPowerSaving = () => !hasPowerSettings || !!readStorage<boolean>(EXEMPT_KEY)

export async function askForExemption() {
  const answer = await simulatePhone('省电设置', ['允许后台运行', '不允许'])
  if (answer === 0) writeStorage(EXEMPT_KEY, true)
}
