/** Sums of money and counts come out exact: 0.1 + 0.2 is 0.3. */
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

/** A sum of money as it is paid: half a cent counts as one. */
export const roundToCent = (yuan: Decimal) => Math.round(Number((Number(yuan) * 100).toFixed(6))) / 100

/** 12860 as "12,860". What comes in words of its own, such as "6,651", stays; what the servers don't say is a blank. */
export function toThousands(value?: number | string | null) {
  const number = Number(value ?? NaN)
  return Number.isNaN(number) ? String(value ?? '') : number.toLocaleString('en')
}

/** A distance as it is written: 327 metres are 0.33 kilometres. */
export const kilometres = (metres: number | string) => (Number(metres) / 1000).toFixed(2)

/** How a figure reads that nobody has measured, or that is not there yet. No 0 is made up for it. */
export const UNKNOWN = '–'
