import { randomUUID } from 'node:crypto'
import { endpoints, open, recordOf, refuse, say, type Fields } from '../../frame'
import { codes, takeCode } from '../../world/people/codes'
import { ownRecord } from '../../world/people/own-record'
import { addPerson, people, withMobile, type Person, type Provider } from '../../world/people/people'

/** The shop writes 0 for women, and nothing for whoever hasn't said it. */
const shopRecord = (person: Person) => ({ ...ownRecord(person), gender: person.gender ? person.gender % 2 : null })

/** The shop's own ways in: whoever takes one is the same person in the whole app. */
const enter = (person: Person) => say('登录成功', { token: person.token, user: shopRecord(person) })

const providers: Partial<Record<string, Provider>> = { app_weixin: 'wechat', app_qq: 'qq', apple: 'apple' }

/** Accounts of other apps whose owners have not said yet how they want to be called. */
const strangers = new Map<string, { provider: Provider; openid: string }>()

/** A name is as long as one can be read. */
const named = (name: string, least: number) =>
  name.length >= least && name.length <= 32 ? name : refuse(`名称应为${least}-32字符`)

const byAccount = (account = '') => people.find(({ username }) => username === account) ?? withMobile(account)

/** Takes in what somebody says of themselves. The page sends both names, also where only something else is new. */
function change(user: Person, { username, nickname, avatar, gender, birthday }: Fields) {
  if (username && username !== user.username) {
    if (byAccount(username)) refuse('用户名已存在')
    user.username = named(username, 3)
  }
  if (nickname) user.nickname = named(nickname, 1)
  if (avatar) user.avatar = avatar
  if (gender) user.gender = Number(gender) === 1 ? 1 : 2
  if (birthday !== undefined) user.birthday = birthday
}

export default endpoints({
  'GET /api/fenwshop/validate/check_mobile_exist': open(({ fields: { mobile = '' } }) => {
    if (!withMobile(mobile)) refuse('账号不存在')
  }),
  'GET /api/fenwshop/validate/check_mobile_available': open(({ fields: { mobile = '' } }) => {
    if (withMobile(mobile)) refuse('手机号已被注册')
  }),
  'GET /api/fenwshop/sms/send': open(({ fields: { event = '', mobile = '' } }) => {
    if (!/^1\d{10}$/.test(mobile)) refuse('手机号不正确')
    if (event === 'register' && withMobile(mobile)) refuse('手机号已被注册')
    if (['mobilelogin', 'resetpwd'].includes(event) && !withMobile(mobile)) refuse('账号不存在')
    codes.send(`shop ${event}`, mobile, 6)
  }),

  'POST /api/fenwshop/user/login': open(({ fields: { account, password } }) => {
    const person = byAccount(account)
    if (!person?.password || person.password !== password) refuse('账号或密码不正确')
    return enter(person)
  }),
  'POST /api/fenwshop/user/mobilelogin': open(({ fields: { mobile = '', captcha } }) => {
    takeCode('shop mobilelogin', mobile, captcha)
    return enter(withMobile(mobile) ?? refuse('账号不存在'))
  }),
  'POST /api/fenwshop/user/register': open(({ fields: { mobile = '', captcha } }) => {
    takeCode('shop register', mobile, captcha)
    return enter(withMobile(mobile) ?? addPerson({ mobile }))
  }),
  'POST /api/fenwshop/user/third': open(({ fields: { platform = '', loginData } }) => {
    const provider = providers[platform] ?? refuse('暂不支持该登录方式')
    const { openid } = recordOf(loginData)
    if (!openid) refuse('授权信息无效')
    const person = people.find(({ third }) => third[provider] === openid)
    if (person) return enter(person)
    const third_id = randomUUID()
    strangers.set(third_id, { provider, openid })
    return { binding: 0, third_id }
  }),
  'POST /api/fenwshop/user/perfect': open(({ fields: { third_id = '', nickName = '', avatarUrl } }) => {
    const { provider, openid } = strangers.get(third_id) ?? refuse('授权已失效，请重新登录')
    const person = addPerson({ nickname: named(nickName, 1), third: { [provider]: openid } })
    if (avatarUrl) person.avatar = avatarUrl
    strangers.delete(third_id)
    return enter(person)
  }),
  'POST /api/fenwshop/user/resetpwd': open(({ user, fields: { mobile = '', captcha, newpassword = '' } }) => {
    if (newpassword.length < 6 || newpassword.length > 16) refuse('密码至少6位')
    takeCode('shop resetpwd', mobile, captcha)
    const person = withMobile(mobile) ?? refuse('账号不存在')
    person.password = newpassword
    // Whoever knew the old one is signed out, and not whoever changes it.
    if (person !== user) person.token = randomUUID()
  }),

  'GET /api/fenwshop/user/logout': () => undefined,
  'POST /api/fenwshop/user/profile': ({ user, fields }) => {
    change(user, fields)
    return shopRecord(user)
  },
})
