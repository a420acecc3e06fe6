import { dayAt, formatDate, today } from './dates'

/** What the number of a mainland card says of its owner. */
interface Told {
  birthday: string
  sex: string
}

/**
 * Nothing when it is the number of no such card: there was no such day yet, or the last sign is not the one that the others
 * lead to. An odd figure before it is a man's.
 */
export function readIdCard(number: string): Told | undefined {
  const [, year, month, day] = /^[1-9]\d{5}((?:18|19|20)\d\d)(\d\d)(\d\d)\d{3}[\dX]$/i.exec(number) ?? []
  if (!year) return undefined
  const birthday = `${year}-${month}-${day}`
  const isDay =
    formatDate(dayAt(Number(year), Number(month), Number(day)), 'yyyy-MM-dd') === birthday && birthday <= today()
  const sum = [...number.slice(0, 17)].reduce((sum, digit, at) => sum + Number(digit) * (2 ** (17 - at) % 11), 0)
  const isWhole = '10X98765432'[sum % 11] === number[17]!.toUpperCase()
  return isDay && isWhole ? { birthday, sex: Number(number[16]) % 2 ? '男' : '女' } : undefined
}

/** The rule of a field for such a number. */
export const idCardRule = (missing: string) => (number: string) => {
  if (!number) return missing
  return readIdCard(number) ? undefined : '身份证号码输入错误'
}
