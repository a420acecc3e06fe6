import { shop } from '@/core/api/shop'
import { isThere, orBlank, take } from '@/core/records'

/** Somebody's wish for a shop of their own. */
export interface Application {
  /** None before it was sent. */
  id?: number
  /** The place of its kind in `KINDS`. */
  state: number
  /** The place of its state in the texts of both pages' buttons. */
  verify: number
  name: string
  number: string
  image: string
  trademark: string
  wechat: string
  mobile: string
}

export const SHOP_KINDS = [
  { kind: '个人', name: '姓名', number: '身份证号码', image: '手持身份证' },
  { kind: '企业', name: '企业名称', number: '统一信用代码', image: '营业执照' },
  { kind: '旗舰店', name: '企业名称', number: '统一信用代码', image: '营业执照' },
]
export const PERSONAL_SHOP = 0
export const FLAGSHIP_SHOP = 2

const blank: Application = {
  id: undefined,
  state: 0,
  verify: 0,
  name: '',
  number: '',
  image: '',
  trademark: '',
  wechat: '',
  mobile: '',
}

export function readApplication(record: unknown): Application {
  const { state, verify, ...written } = take(isThere(record) ? record : {}, blank)
  return { ...written, state: Number(state), verify: Number(verify) }
}

/** Nobody has one before they apply: many servers refuse to show it then. */
export const fetchApplication = async () => readApplication(await orBlank(shop.application(), {}))
