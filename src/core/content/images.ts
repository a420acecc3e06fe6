import { config } from '../config'

const EMPTY_PICTURE = 'data:image/gif;base64,R0lGODlhAQABAAAAACwAAAAAAQABAAA='

/**
 * Returns the URL of a stored picture, scaled to the size in which it is shown, in px. If width or height is 0, the
 * other one determines it. Mode 1 keeps the whole picture, mode 2 crops it. A store that can't scale pictures ignores
 * the size.
 */
export function oss(
  path: string | null | undefined,
  width = 0,
  height = 0,
  mode: 1 | 2 = 1,
  fill?: 'transparent' | 'avatar',
  format?: 'png',
) {
  // A broken reply may have something other than text here. Then only this picture is missing, not the whole list.
  if (!path || typeof path !== 'string') return fill === 'avatar' ? '/static/head.png' : EMPTY_PICTURE
  const isWhole = /^([a-z]+:|\/\/)/i.test(path)
  const address = forStyle(isWhole ? path : config.cdnurl + (path.startsWith('/') ? path : `/${path}`))
  const isStored = config.cdnurl ? address.startsWith(config.cdnurl) : !isWhole
  const steps = [width || height ? resize(width, height, mode) : '', format ? `format,${format}` : ''].filter(Boolean)
  return isStored && steps.length ? `${address}?x-oss-process=image/${steps.join('/')}` : address
}

const resize = (width: number, height: number, mode: 1 | 2) => {
  const dots = Math.min(devicePixelRatio || 1, 3)
  const side = (name: string, size: number) => (size ? `,${name}_${Math.ceil(size * dots)}` : '')
  return `resize,m_${mode === 2 ? 'fill' : 'mfit'}${side('w', width)}${side('h', height)}`
}

/** Escapes blanks, quotes and brackets: they would end the address early inside a style's `url(…)`. */
const forStyle = (address: string) =>
  address.replace(/[\s"'()\\]/g, sign => `%${sign.charCodeAt(0).toString(16).padStart(2, '0')}`)
