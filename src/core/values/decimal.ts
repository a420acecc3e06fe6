/** A sum of money or a count. The functions of this module calculate with it exactly: 0.1 + 0.2 is 0.3. */
export type Decimal = number | string

const places = (value: Decimal) => String(value).split('.')[1]?.length ?? 0
const withoutPoint = (value: Decimal) => Number(String(value).replace('.', ''))

export const bcmul = (a: Decimal, b: Decimal) => (withoutPoint(a) * withoutPoint(b)) / 10 ** (places(a) + places(b))

export function bcadd(a: Decimal, b: Decimal) {
  const scale = 10 ** Math.max(places(a), places(b))
  return (bcmul(a, scale) + bcmul(b, scale)) / scale
}

export const bcsub = (a: Decimal, b: Decimal) => bcadd(a, bcmul(b, -1))

export const bcdiv = (a: Decimal, b: Decimal) => bcmul(withoutPoint(a) / withoutPoint(b), 10 ** (places(b) - places(a)))

/** Rounds a sum of money to cents. Half a cent is rounded up. */
export const roundToCent = (yuan: Decimal) => Math.round(Number((Number(yuan) * 100).toFixed(6))) / 100

/**
 * Writes 12860 as "12,860". A text that is no plain number, such as "6,651", stays as it is; no value gives an empty
 * text.
 */
export function toThousands(value?: number | string | null) {
  const number = Number(value ?? NaN)
  return Number.isNaN(number) ? String(value ?? '') : number.toLocaleString('en')
}

/** Writes a distance in kilometres: 327 metres are "0.33". */
export const metresToKilometres = (metres: number | string) => (Number(metres) / 1000).toFixed(2)

/** Shown instead of a made-up 0 for a value that wasn't measured, or isn't loaded yet. */
export const UNKNOWN = '–'
