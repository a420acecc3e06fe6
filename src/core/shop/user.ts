import { computed, reactive, watch } from 'vue'
import { readStorage } from '@/platform/storage'
import { changeUser, session, type User } from '../session'

/** What the shop knows of somebody beside what the session does. */
interface Account {
  username: string
  /** The wallet's balance, in yuan. */
  money: number | string
  score: number
  level: number
  pushs: boolean
  voice: boolean
  shock: boolean
}

const { pushs = true, voice = true, shock = true } = readStorage<Partial<Account>>('fenwshop:user') ?? {}
const unknown = { username: '', money: 0, score: 0, level: 0 }
const account = reactive<Account>({ ...unknown, pushs, voice, shock })
watch(
  () => session.vuex_user.id,
  () => Object.assign(account, unknown),
)

/** Who is in the shop: the one who is signed in to the app. Their name and picture are the session's. */
export const shopUser = computed(() => {
  const { id = 0, nickname = '', avatar = '', gender = 0, birthday = '', mobile = '' } = session.vuex_user
  return { id, nickname, avatar, gender, birthday, mobile, ...account }
})

/** Takes over what the servers said or saved; the other fields stay. */
export function setUserInfo(
  part: Partial<Account & Pick<User, 'nickname' | 'avatar' | 'gender' | 'birthday' | 'mobile'>>,
) {
  const { nickname, avatar, gender, birthday, mobile, ...own } = part
  Object.assign(account, own)
  const personal = Object.entries({ nickname, avatar, gender, birthday, mobile }).filter(
    ([, value]) => value !== undefined,
  )
  if (personal.length) changeUser(Object.fromEntries(personal))
}
