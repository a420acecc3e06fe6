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
  const address = forStyle(isComplete(path) ? path : `${config.cdnurl}/${path.replace(/^\//, '')}`)
  const changes = [resize(width, height, mode), format && `format,${format}`].filter(Boolean).join('/')
  return changes && isInStore(address) ? `${address}?x-oss-process=image/${changes}` : address
}

/** Whether this is a complete address, such as `https://…` or `blob:…`, and not a path in the image store. */
const isComplete = (path: string) => /^([a-z]+:|\/\/)/i.test(path)

/** Whether an address is in the image store, which scales pictures. Without `cdnurl`, this is the app's own server. */
const isInStore = (address: string) => (config.cdnurl ? address.startsWith(config.cdnurl) : !isComplete(address))

/** How the image store scales a picture; empty if neither width nor height is given. */
const resize = (width: number, height: number, mode: 1 | 2) => {
  const dots = Math.min(devicePixelRatio || 1, 3)
  const side = (name: string, size: number) => (size ? `,${name}_${Math.ceil(size * dots)}` : '')
  const sides = side('w', width) + side('h', height)
  return sides && `resize,m_${mode === 2 ? 'fill' : 'mfit'}${sides}`
}

/** Escapes blanks, quotes and brackets: they would end the address early inside a style's `url(…)`. */
const forStyle = (address: string) =>
  address.replace(/[\s"'()\\]/g, sign => `%${sign.charCodeAt(0).toString(16).padStart(2, '0')}`)
