import DOMPurify from 'dompurify'
import { oss } from '@/core/images'

const FORBIDDEN = ['style', 'form', 'input', 'button', 'select', 'textarea', 'iframe', 'object', 'embed']

/** Leaves of a server's markup what can harm nobody; pictures and films get the address of their store. */
export function cleanMarkup(html: string) {
  const content = DOMPurify.sanitize(html, { FORBID_TAGS: FORBIDDEN, RETURN_DOM_FRAGMENT: true })
  for (const picture of content?.querySelectorAll('img') ?? []) {
    picture.src = oss(picture.getAttribute('src'), 500)
    picture.loading = 'lazy'
    picture.alt ||= ''
  }
  for (const film of content?.querySelectorAll('video, audio, source') ?? [])
    for (const name of ['src', 'poster']) {
      const path = film.getAttribute(name)
      if (path) film.setAttribute(name, oss(path))
    }
  return content
}
