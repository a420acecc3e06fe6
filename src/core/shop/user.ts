import { computed, reactive, watch } from 'vue'
import { readStorage } from '@/platform/storage'
import { updateUser, session, type User } from '../session/session'
import { SHOP_USER_KEY } from '../storage-keys'

/** What only the shop knows of the user. The rest is in the session. */
interface Account {
  /** The wallet's balance, in yuan. */
  money: number | string
  score: number
  pushs: boolean
  voice: boolean
  shock: boolean
}
type Personal = Pick<User, 'username' | 'nickname' | 'avatar' | 'gender' | 'birthday' | 'mobile'>

/** Converts the shop's number for a gender (0 woman, 1 man, none if not given) into the app's (2, 1 and 0). */
export const genderFromShop = (gender?: number | string | null) => ((gender ?? '') === '' ? 0 : Number(gender) || 2)
export const genderForShop = (gender: number) => (gender ? gender % 2 : undefined)

/** The account until the shop's data have arrived. Its settings for notices are those of the last visit. */
function blank(): Account {
  const { pushs = true, voice = true, shock = true } = readStorage<Partial<Account>>(SHOP_USER_KEY) ?? {}
  return { money: 0, score: 0, pushs, voice, shock }
}
const account = reactive(blank())
watch(
  () => session.vuex_user.id,
  () => Object.assign(account, blank()),
)

/** The signed-in user, with their account in the shop. Names and picture come from the session. */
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

/** Updates the given fields of the user, after the servers have sent or saved them. The others stay. */
export function setUserInfo(part: Partial<Account & Personal>) {
  const { username, nickname, avatar, gender, birthday, mobile, ...own } = part
  Object.assign(account, own)
  const personal = Object.entries({ username, nickname, avatar, gender, birthday, mobile }).filter(
    ([, value]) => value !== undefined,
  )
  if (personal.length) updateUser(Object.fromEntries(personal))
}
