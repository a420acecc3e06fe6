import { refuse } from '../../refusal'
import { personOf } from '../people/people'
import { recordsOfPeople } from '../records'
import { shops } from './shops'

/** A person's application to open a shop. */
export interface ShopApplication {
  id: number
  person: number
  /** Who opens the shop: 0 a person, 1 a company, 2 a company with a brand of its own. */
  state: number
  /** State of the application: 2 waiting for the platform's decision, 3 accepted, 4 refused. */
  verify: 2 | 3 | 4
  name: string
  /** Number of the person's identity card, or of the company's licence. */
  number: string
  image: string
  trademark: string
  wechat: string
  mobile: string
}

const applications = recordsOfPeople<ShopApplication>({ outliveAccount: true })
for (const { id, staff } of shops) {
  const { identity, mobile = '' } = personOf(staff) ?? {}
  const { realname: name = '', card: number = '' } = identity ?? {}
  const documents = { image: '/uploads/goods-storefront-blue.png', trademark: '', wechat: `shop${id}` }
  applications.push({ id, person: staff, state: 0, verify: 3, name, number, ...documents, mobile })
}

export const shopApplicationOf = (person: number) => applications.find(application => application.person === person)

/** Stores a person's application to open a shop. Everybody has only one: applying again changes it. */
export function applyForShop(person: number, written: Omit<ShopApplication, 'id' | 'person' | 'verify'>) {
  const known = shopApplicationOf(person)
  if (known?.verify === 3) refuse('已入驻不可操作')
  const { name, number, image, wechat, mobile } = written
  if (!name || !number || !image || !wechat || !/^1\d{10}$/.test(mobile)) refuse('请填写完整资料')
  const application: ShopApplication = { id: applications.length + 1, ...known, person, ...written, verify: 2 }
  if (known) Object.assign(known, application)
  else applications.push(application)
  return application
}
