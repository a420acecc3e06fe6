import { startOfDay, formatDate, today } from './dates'

/** What the number of a mainland identity card says of its owner. */
interface CardOwner {
  birthday: string
  sex: string
}

/**
 * Reads birthday and sex from the number of a mainland identity card. Returns undefined if the number is invalid: the
 * birthday doesn't exist or is in the future, or the last character doesn't match the check sum. The digit before the
 * last character is odd for men.
 */
export function parseIdNumber(number: string): CardOwner | undefined {
  const [, year, month, day] = /^[1-9]\d{5}((?:18|19|20)\d\d)(\d\d)(\d\d)\d{3}[\dX]$/i.exec(number) ?? []
  if (!year) return undefined
  const birthday = `${year}-${month}-${day}`
  const isDay =
    formatDate(startOfDay(Number(year), Number(month), Number(day)), 'yyyy-MM-dd') === birthday && birthday <= today()
  const sum = [...number.slice(0, 17)].reduce((sum, digit, at) => sum + Number(digit) * (2 ** (17 - at) % 11), 0)
  const isWhole = '10X98765432'[sum % 11] === number[17]!.toUpperCase()
  return isDay && isWhole ? { birthday, sex: Number(number[16]) % 2 ? '男' : '女' } : undefined
}

/** Form rule for an identity card number; `missing` is the message for an empty field. */
export const idCardRule = (missing: string) => (number: string) => {
  if (!number) return missing
  return parseIdNumber(number) ? undefined : '身份证号码输入错误'
}
