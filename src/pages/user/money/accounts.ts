/**
 * By code, such as ICBC: names of the banks and accounts to withdraw money to, in the form's order. Their pictures are
 * named by code, too.
 */
export const accountNames: Partial<Record<string, string>> = {
  ALIPAY: '支付宝账户',
  WECHAT: '微信账户',
  ICBC: '工商银行',
  ABC: '农业银行',
  PSBC: '邮储银行',
  CCB: '建设银行',
  CMB: '招商银行',
  BOC: '中国银行',
  COMM: '交通银行',
  SPDB: '浦发银行',
  GDB: '广发银行',
  CMBC: '民生银行',
  PAB: '平安银行',
  CEB: '光大银行',
  CIB: '兴业银行',
  CITIC: '中信银行',
}

type Code = string | number | null | undefined

/** Returns the code of a bank or account in capitals. Some records have it in lower case, and some have none. */
const inCapitals = (code: Code) => String(code ?? '').toUpperCase()
export const accountName = (code: Code) => accountNames[inCapitals(code)] ?? ''
export const accountPicture = (code: Code) => `/static/images/bank/${inCapitals(code)}.png`

/** Returns the word at an index that the servers sent; undefined if the index is missing or empty. */
export const wordAt = (words: readonly string[], place?: Code) =>
  place == null || place === '' ? undefined : words[Number(place)]

/** An account that a withdrawal is paid to. */
export interface PayAccount {
  id: number
  bankCode: string
  bankName: string
  cardCode: string
  username: string
  mobile: string
  cardType?: number | string | null
}

export const lastFour = (number: Code) =>
  String(number ?? '')
    .replace(/\s/g, '')
    .slice(-4)
