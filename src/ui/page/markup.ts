import DOMPurify from 'dompurify'
import { oss } from '@/core/content/images'

const FORBIDDEN_TAGS = ['style', 'form', 'input', 'button', 'select', 'textarea', 'iframe', 'object', 'embed']

/** Removes everything harmful from a server's HTML, and completes the addresses of its pictures and videos. */
export function cleanMarkup(html: string) {
  const content = DOMPurify.sanitize(html, { FORBID_TAGS: FORBIDDEN_TAGS, RETURN_DOM_FRAGMENT: true })
  for (const picture of content?.querySelectorAll('img') ?? []) {
    picture.src = oss(picture.getAttribute('src'), 500)
    picture.loading = 'lazy'
    picture.alt ||= ''
  }
  for (const video of content?.querySelectorAll('video, audio, source') ?? [])
    for (const name of ['src', 'poster']) {
      const path = video.getAttribute(name)
      if (path) video.setAttribute(name, oss(path))
    }
  return content
}
