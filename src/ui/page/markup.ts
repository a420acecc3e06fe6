import DOMPurify from 'dompurify'
import { oss } from '@/core/images'

const FORBIDDEN = ['style', 'form', 'input', 'button', 'select', 'textarea', 'iframe', 'object', 'embed']

/** Leaves of a server's markup what can harm nobody; pictures get the address of their store. */
export function cleanMarkup(html: string) {
  const content = DOMPurify.sanitize(html, { FORBID_TAGS: FORBIDDEN, RETURN_DOM_FRAGMENT: true })
  for (const picture of content?.querySelectorAll('img') ?? []) {
    picture.src = oss(picture.getAttribute('src'), 500)
    picture.loading = 'lazy'
    picture.alt ||= ''
  }
  return content
}
