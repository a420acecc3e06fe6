import { shop } from '@/core/api/shop'
import { isThere, blankIfRefused, parseRecord } from '@/core/api/records'

export interface ShopApplication {
  /** Undefined until the user has sent the application. */
  id?: number
  /** The kind of shop, as an index in `SHOP_KINDS`. */
  state: number
  /** The state of the application: an index in `STATES`, which the pages `apply` and `details` each have. */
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

const blank: ShopApplication = {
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

export function parseShopApplication(record: unknown): ShopApplication {
  const { state, verify, ...written } = parseRecord(isThere(record) ? record : {}, blank)
  return { ...written, state: Number(state), verify: Number(verify) }
}

/** Many servers refuse this request if the user hasn't applied yet: then the application is blank. */
export const fetchApplication = async () => parseShopApplication(await blankIfRefused(shop.application(), {}))
