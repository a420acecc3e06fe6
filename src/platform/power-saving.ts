import { askPhone } from './stand-in'
import { readStorage, writeStorage } from './storage'

const EXEMPT = 'powerSavingExempt'

/** Whether the phone lets the app work on while it saves power. */
export const isExemptFromPowerSaving = () => !!readStorage<boolean>(EXEMPT)

export async function askForExemption() {
  const answer = await askPhone('省电设置', ['允许后台运行', '不允许'])
  if (answer === 0) writeStorage(EXEMPT, true)
}
