import { watch } from 'vue'
import { ask, toast } from './dialogs'

export type Os = 'android' | 'ios'

export interface SystemInfo {
  platform: Os
  /** Of the system, such as "17.4"; empty where it isn't told. */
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

/** Never a third thing: what is no iPhone or iPad is Android, a desktop too. */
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

/** Answers whether the text was copied. Where the browser refuses, people see it, and copy it by hand. */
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

/** What needs the screen. */
const needs = new Set<object>()
let wakeLock: WakeLockSentinel | undefined

/** Keeps the screen on while the calling page is open and needs it: in the dark, a browser neither measures nor hears. */
export function useScreenOn(isNeeded = () => true) {
  watch(
    isNeeded,
    (is, _, onCleanup) => {
      if (!is) return
      const need = {}
      needs.add(need)
      void lightScreen()
      onCleanup(() => {
        needs.delete(need)
        void lightScreen()
      })
    },
    { immediate: true },
  )
}

async function lightScreen() {
  try {
    const lock = needs.size ? await navigator.wakeLock.request('screen') : undefined
    void wakeLock?.release()
    wakeLock = lock
    if (!needs.size) await wakeLock?.release()
  } catch {
    // The battery is low, or the browser has no such lock: the screen goes dark in its own time.
  }
}

// The browser lets go of the lock whenever the app leaves the front.
document.addEventListener('visibilitychange', () => {
  if (needs.size && !document.hidden) void lightScreen()
})

/** A page that was opened by its address has had no tap yet, and is refused: that is no error. */
export async function setFullScreen(on: boolean) {
  try {
    if (on) await document.documentElement.requestFullscreen()
    else if (document.fullscreenElement) await document.exitFullscreen()
  } catch {
    // It stays as it is.
  }
}

export const vibrate = (ms = 200) => void navigator.vibrate?.(ms)

const WEB = /^https?:\/\//i
const APPS = /^(tel|sms|mailto|weixin|alipays?|mqq\w*|sinaweibo|qqmap|baidumap|androidamap|iosamap):/i

/** Opens an address outside the app. One that is neither a web page nor for an app we know is refused. */
export function openOutside(address: string) {
  if (WEB.test(address)) window.open(address, '_blank', 'noopener')
  else if (APPS.test(address)) location.href = address
  else {
    toast('无法打开这个链接')
    return false
  }
  return true
}

/** Opens another app by its address; answers false when none came to the front. */
export function openApp(address: string) {
  return new Promise<boolean>(resolve => {
    const left = () => answer(true)
    const patience = setTimeout(() => answer(document.hidden), 1500)
    const answer = (opened: boolean) => {
      clearTimeout(patience)
      removeEventListener('blur', left)
      resolve(opened)
    }
    addEventListener('blur', left)
    if (!openOutside(address)) answer(false)
  })
}

/** Ends the app. A browser closes only what was installed or opened by a script: its tabs are the user's. */
export function quit() {
  window.close()
  setTimeout(() => toast('请直接关闭浏览器标签页'), 300)
}

/** How the phone is connected, where that matters. Browsers take Wi-Fi for "4g": only `type` tells the two apart. */
export function networkType(): 'cellular' | 'none' | undefined {
  const type = 'connection' in navigator ? (navigator.connection as { type?: string } | undefined)?.type : undefined
  if (!navigator.onLine || type === 'none') return 'none'
  return type === 'cellular' ? type : undefined
}
