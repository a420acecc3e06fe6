import { openOutside } from './system'

/** Calls a number as people write it. */
export const callPhone = (text: string) => openOutside(`tel:${dialled(text)}`)

/** Of several numbers the first is meant. A desk behind one, "2600120转801" or "2600120-801", is dialled after a pause. */
export function dialled(text: string) {
  const plain = text.normalize('NFKC').replace(/[\s()]/g, '')
  const marked = plain.replace(/(\d{7})-(\d{1,6})(?!\d)/, '$1转$2')
  const [, number = '', desk] = /([+*#\d][-*#\d]*)(?:(?:转|分机|,)(\d{1,6})(?!\d))?/.exec(marked) ?? []
  return number.replaceAll('-', '') + (desk ? `,${desk}` : '')
}
