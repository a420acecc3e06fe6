import { watch } from 'vue'
import { ask, toast } from './dialogs'

export type Os = 'android' | 'ios'

export interface SystemInfo {
  platform: Os
  /** Version of the operating system, such as "17.4"; empty if unknown. */
  version: string
  brand: string
  model: string
  screenWidth: number
  screenHeight: number
  windowWidth: number
  windowHeight: number
  pixelRatio: number
  statusBarHeight: number
  safeArea: { top: number; bottom: number }
}

/** Every device other than an iPhone or iPad counts as Android, even a desktop computer. */
export function os(): Os {
  const isTouchMac = navigator.userAgent.includes('Macintosh') && navigator.maxTouchPoints > 1
  return isTouchMac || /iPhone|iPad|iPod/.test(navigator.userAgent) ? 'ios' : 'android'
}

export function sys(): SystemInfo {
  const platform = os()
  const agent = navigator.userAgent
  const version = /(?:OS|Version\/|Android) ?(\d+(?:[._]\d+)*)/.exec(agent)?.[1].replaceAll('_', '.') ?? ''
  const model =
    platform === 'ios' ? (/iPad|Macintosh/.test(agent) ? 'iPad' : 'iPhone') : /Android[^;]*; ([^;)]+)/.exec(agent)?.[1]
  const safeArea = { top: inset('top'), bottom: inset('bottom') }
  return {
    platform,
    version,
    brand: platform === 'ios' ? 'Apple' : (model?.split(' ')[0] ?? ''),
    model: model ?? '',
    screenWidth: screen.width,
    screenHeight: screen.height,
    windowWidth: document.body.clientWidth,
    windowHeight: document.body.clientHeight,
    pixelRatio: devicePixelRatio,
    statusBarHeight: safeArea.top,
    safeArea,
  }
}

function inset(side: 'top' | 'bottom') {
  const root = document.documentElement
  root.style.setProperty(`--inset-${side}`, `env(safe-area-inset-${side}, 0px)`)
  return parseFloat(getComputedStyle(root).getPropertyValue(`--inset-${side}`)) || 0
}

/**
 * Sets `--text-zoom`: by how much the browser enlarges all text. Android's web views do so if the user has chosen larger
 * text, even where `text-size-adjust` forbids it.
 */
export function noteTextZoom() {
  const { style } = document.documentElement
  style.fontSize = '100px'
  style.setProperty('--text-zoom', String(parseFloat(getComputedStyle(document.documentElement).fontSize) / 100))
  style.fontSize = ''
}

/**
 * Copies a text, and returns whether that worked. If the browser refuses, shows the text to the user, who can copy it
 * by hand.
 */
export async function copyText(text: string) {
  // Over plain http there is no clipboard.
  const isCopied = await navigator.clipboard?.writeText(text).then(
    () => true,
    () => false,
  )
  if (isCopied || copySelected(text)) return true
  await ask({ title: '请长按复制', content: text, showCancel: false })
  return false
}

function copySelected(text: string) {
  const field = document.body.appendChild(document.createElement('textarea'))
  field.value = text
  field.select()
  const isCopied = document.execCommand('copy')
  field.remove()
  return isCopied
}

export const readClipboard = () => navigator.clipboard.readText()

/** One object for each page that needs the screen to stay on. */
const screenNeeds = new Set<object>()
let wakeLock: WakeLockSentinel | undefined

/**
 * Keeps the screen on while the calling page is open and needs it. Once it is off, the browser neither measures a run
 * nor receives messages.
 */
export function useScreenOn(isNeeded = () => true) {
  watch(
    isNeeded,
    (is, _, onCleanup) => {
      if (!is) return
      const need = {}
      screenNeeds.add(need)
      void lightScreen()
      onCleanup(() => {
        screenNeeds.delete(need)
        void lightScreen()
      })
    },
    { immediate: true },
  )
}

async function lightScreen() {
  try {
    const lock = screenNeeds.size ? await navigator.wakeLock.request('screen') : undefined
    void wakeLock?.release()
    wakeLock = lock
    if (!screenNeeds.size) await wakeLock?.release()
  } catch {
    // The browser can't keep the screen on, or refuses to, as on a low battery. The screen then goes dark as usual.
  }
}

// The browser releases the lock when the app goes to the background, so it is requested again.
document.addEventListener('visibilitychange', () => {
  if (screenNeeds.size && !document.hidden) void lightScreen()
})

/**
 * Turns the full screen on or off. Browsers refuse it before the first tap, as on a page that was opened by its
 * address: that is no error.
 */
export async function setFullScreen(on: boolean) {
  try {
    if (on) await document.documentElement.requestFullscreen()
    else if (document.fullscreenElement) await document.exitFullscreen()
  } catch {
    // The browser has refused to turn the full screen on or off, so nothing changes.
  }
}

export const vibrate = (ms = 200) => void navigator.vibrate?.(ms)

const WEB_ADDRESS = /^https?:\/\//i
const APP_ADDRESS = /^(tel|sms|mailto|weixin|alipays?|mqq\w*|sinaweibo|qqmap|baidumap|androidamap|iosamap):/i

/** Opens an address outside the app. Refuses an address that is neither a web page nor for an app we know. */
export function openOutside(address: string) {
  if (WEB_ADDRESS.test(address)) window.open(address, '_blank', 'noopener')
  else if (APP_ADDRESS.test(address)) location.href = address
  else {
    toast('无法打开这个链接')
    return false
  }
  return true
}

/** Opens another app by its address. Returns false if none has opened. */
export function openApp(address: string) {
  return new Promise<boolean>(resolve => {
    const left = () => answer(true)
    const timeout = setTimeout(() => answer(document.hidden), 1500)
    const answer = (opened: boolean) => {
      clearTimeout(timeout)
      removeEventListener('blur', left)
      resolve(opened)
    }
    addEventListener('blur', left)
    if (!openOutside(address)) answer(false)
  })
}

/**
 * Closes the app. Browsers only allow this if it was installed or opened by a script: otherwise, users have to close
 * the tab themselves.
 */
export function quit() {
  window.close()
  setTimeout(() => toast('请直接关闭浏览器标签页'), 300)
}

/**
 * 'cellular' on a mobile network, 'none' without any, and undefined for all else. Browsers report fast Wi-Fi as "4g",
 * too: only `type` tells it from a mobile network.
 */
export function networkType(): 'cellular' | 'none' | undefined {
  const type = 'connection' in navigator ? (navigator.connection as { type?: string } | undefined)?.type : undefined
  if (!navigator.onLine || type === 'none') return 'none'
  return type === 'cellular' ? type : undefined
}
