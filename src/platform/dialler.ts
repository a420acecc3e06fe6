import { toast } from './dialogs'
import { openOutside } from './system'

/** Calls a number as people write it; some servers send it as a figure. */
export function callPhone(text: string | number) {
  const number = numberToDial(String(text))
  if (number) openOutside(`tel:${number}`)
  else toast('没有留下联系电话')
}

/** Of several numbers the first is meant. A desk behind one, "2600120转801" or "2600120-801", is dialled after a pause. */
export function numberToDial(text: string) {
  const written = text.normalize('NFKC').replace(/[‐-―−]/g, '-')
  // A blank stands within a number, and between two. Brackets hold an area code, or words behind a number.
  const apart = written.replace(/(\d{7})(?:\s+(?=(?:\d[-\s]*){7})|\s*\()/g, '$1/')
  const plain = apart.replace(/[\s()]/g, '')
  const marked = plain.replace(/(\d{7})-(\d{1,6})(?!\d)/, '$1转$2')
  // Shorter ones count something else, as in "24小时热线".
  const [, number = '', desk] = /([+*#\d][-*#\d]{2,})(?:(?:转|分机|,)(\d{1,6})(?!\d))?/.exec(marked) ?? []
  return number.replaceAll('-', '') + (desk ? `,${desk}` : '')
}
