import { computed, reactive, watch } from 'vue'
import { readStorage } from '@/platform/storage'
import { changeUser, session, type User } from '../session'

/** What the shop knows of somebody beside what the session does. */
interface Account {
  /** The wallet's balance, in yuan. */
  money: number | string
  score: number
  pushs: boolean
  voice: boolean
  shock: boolean
}
type Personal = Pick<User, 'username' | 'nickname' | 'avatar' | 'gender' | 'birthday' | 'mobile'>

/** The shop writes 0 for women, 1 for men, and nothing for whoever hasn't said it. */
export const genderFromShop = (gender?: number | string | null) => ((gender ?? '') === '' ? 0 : Number(gender) || 2)
export const genderForShop = (gender: number) => (gender ? gender % 2 : undefined)

/** Of an earlier visit only the switches count. */
function blank(): Account {
  const { pushs = true, voice = true, shock = true } = readStorage<Partial<Account>>('fenwshop:user') ?? {}
  return { money: 0, score: 0, pushs, voice, shock }
}
const account = reactive(blank())
watch(
  () => session.vuex_user.id,
  () => Object.assign(account, blank()),
)

/** Who is in the shop: the one who is signed in to the app. Their names and picture are the session's. */
export const shopUser = computed(() => {
  const {
    id = 0,
    username = '',
    nickname = '',
    avatar = '',
    gender = 0,
    birthday = '',
    mobile = '',
    level = 0,
  } = session.vuex_user
  return { id, username, nickname, avatar, gender, birthday, mobile, level, ...account }
})

/** Takes over what the servers said or saved; the other fields stay. */
export function setUserInfo(part: Partial<Account & Personal>) {
  const { username, nickname, avatar, gender, birthday, mobile, ...own } = part
  Object.assign(account, own)
  const personal = Object.entries({ username, nickname, avatar, gender, birthday, mobile }).filter(
    ([, value]) => value !== undefined,
  )
  if (personal.length) changeUser(Object.fromEntries(personal))
}
