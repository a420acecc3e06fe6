import { ask } from './dialogs'
import { positionSwitch } from './location'
import { os } from './system'

/**
 * Explains where the user can allow position, camera and microphone, as browsers can't open their settings. If
 * positions are turned off in the app itself, offers to turn them on.
 */
export async function openSettings() {
  const title = '权限设置'
  if (positionSwitch.isOn()) {
    const where = os() === 'ios' ? '系统设置-隐私-定位服务' : '系统设置'
    const content = `请点浏览器地址栏旁的图标，在网站设置里允许定位、相机和麦克风。还是没有定位时，请在${where}里允许浏览器使用定位。`
    await ask({ title, content, confirmText: '知道了', showCancel: false })
  } else if (await ask({ title, content: '您在应用的设置里关闭了「获取地理位置」，要打开吗？', confirmText: '打开' })) {
    positionSwitch.turnOn()
  }
}
