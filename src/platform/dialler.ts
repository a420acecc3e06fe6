import { toast } from './dialogs'
import { openOutside } from './system'

/**
 * Opens the dialler with the first phone number in a text, however it is written. Some servers send a number instead of
 * text.
 */
export function callPhone(text: string | number) {
  const number = numberToDial(String(text))
  if (number) openOutside(`tel:${number}`)
  else toast('没有留下联系电话')
}

/**
 * Returns the first phone number in a text, ready to dial. An extension, as in "2600120转801" or "2600120-801", follows
 * after a pause.
 */
export function numberToDial(text: string) {
  const written = text.normalize('NFKC').replace(/[‐-―−]/g, '-')
  // After 7 digits, a number ends at a bracket, which begins a remark, and at a space if another number follows. Other
  // spaces and brackets belong to the number, as around an area code.
  const apart = written.replace(/(\d{7})(?:\s+(?=(?:\d[-\s]*){7})|\s*\()/g, '$1/')
  const plain = apart.replace(/[\s()]/g, '')
  const marked = plain.replace(/(\d{7})-(\d{1,6})(?!\d)/, '$1转$2')
  // A phone number has at least 3 digits: fewer are something else, as in "24小时热线".
  const [, number = '', desk] = /([+*#\d][-*#\d]{2,})(?:(?:转|分机|,)(\d{1,6})(?!\d))?/.exec(marked) ?? []
  return number.replaceAll('-', '') + (desk ? `,${desk}` : '')
}
