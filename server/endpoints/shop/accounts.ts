import { randomUUID } from 'node:crypto'
import { endpoints, open, recordOf, refuse, say, type Fields } from '../../api'
import { codes, consumeCode } from '../../data/people/codes'
import { ownRecord } from '../../data/people/own-record'
import { addPerson, people, personByMobile, type Person, type Provider } from '../../data/people/people'

/** In the shop, `gender` is 1 for men, 0 for women, and null if it is unknown. */
const shopRecord = (person: Person) => ({ ...ownRecord(person), gender: person.gender ? person.gender % 2 : null })

/** Signs in through the shop. The token is valid in the whole app. */
const enter = (person: Person) => say('登录成功', { token: person.token, user: shopRecord(person) })

const providers: Partial<Record<string, Provider>> = { app_weixin: 'wechat', app_qq: 'qq', apple: 'apple' }

/** By `third_id`: accounts of other apps whose users still have to choose a nickname. */
const unnamedAccounts = new Map<string, { provider: Provider; openid: string }>()

/** Returns a name, but refuses it if its length is wrong. */
const checkedName = (name: string, least: number) =>
  name.length >= least && name.length <= 32 ? name : refuse(`名称应为${least}-32字符`)

const byAccount = (account = '') => people.find(({ username }) => username === account) ?? personByMobile(account)

/** Changes the profile. The page always sends both names, so an unchanged username must not be refused as taken. */
function changeProfile(user: Person, { username, nickname, avatar, gender, birthday }: Fields) {
  if (username && username !== user.username) {
    if (byAccount(username)) refuse('用户名已存在')
    user.username = checkedName(username, 3)
  }
  if (nickname) user.nickname = checkedName(nickname, 1)
  if (avatar) user.avatar = avatar
  if (gender) user.gender = Number(gender) === 1 ? 1 : 2
  if (birthday !== undefined) user.birthday = birthday
}

export default endpoints({
  'GET /api/fenwshop/validate/check_mobile_exist': open(({ fields: { mobile = '' } }) => {
    if (!personByMobile(mobile)) refuse('账号不存在')
  }),
  'GET /api/fenwshop/validate/check_mobile_available': open(({ fields: { mobile = '' } }) => {
    if (personByMobile(mobile)) refuse('手机号已被注册')
  }),
  'GET /api/fenwshop/sms/send': open(({ fields: { event = '', mobile = '' } }) => {
    if (!/^1\d{10}$/.test(mobile)) refuse('手机号不正确')
    if (event === 'register' && personByMobile(mobile)) refuse('手机号已被注册')
    if (['mobilelogin', 'resetpwd'].includes(event) && !personByMobile(mobile)) refuse('账号不存在')
    codes.send(`shop ${event}`, mobile, 6)
  }),

  'POST /api/fenwshop/user/login': open(({ fields: { account, password } }) => {
    const person = byAccount(account)
    if (!person?.password || person.password !== password) refuse('账号或密码不正确')
    return enter(person)
  }),
  'POST /api/fenwshop/user/mobilelogin': open(({ fields: { mobile = '', captcha } }) => {
    consumeCode('shop mobilelogin', mobile, captcha)
    return enter(personByMobile(mobile) ?? refuse('账号不存在'))
  }),
  'POST /api/fenwshop/user/register': open(({ fields: { mobile = '', captcha } }) => {
    consumeCode('shop register', mobile, captcha)
    return enter(personByMobile(mobile) ?? addPerson({ mobile }))
  }),
  'POST /api/fenwshop/user/third': open(({ fields: { platform = '', loginData } }) => {
    const provider = providers[platform] ?? refuse('暂不支持该登录方式')
    const { openid } = recordOf(loginData)
    if (!openid) refuse('授权信息无效')
    const person = people.find(({ third }) => third[provider] === openid)
    if (person) return enter(person)
    const third_id = randomUUID()
    unnamedAccounts.set(third_id, { provider, openid })
    return { binding: 0, third_id }
  }),
  'POST /api/fenwshop/user/perfect': open(({ fields: { third_id = '', nickName = '', avatarUrl } }) => {
    const { provider, openid } = unnamedAccounts.get(third_id) ?? refuse('授权已失效，请重新登录')
    const person = addPerson({ nickname: checkedName(nickName, 1), third: { [provider]: openid } })
    if (avatarUrl) person.avatar = avatarUrl
    unnamedAccounts.delete(third_id)
    return enter(person)
  }),
  'POST /api/fenwshop/user/resetpwd': open(({ user, fields: { mobile = '', captcha, newpassword = '' } }) => {
    if (newpassword.length < 6 || newpassword.length > 16) refuse('密码至少6位')
    consumeCode('shop resetpwd', mobile, captcha)
    const person = personByMobile(mobile) ?? refuse('账号不存在')
    person.password = newpassword
    // Ends the account's sessions, in case somebody else knew the old password. If its user is signed in here, no
    // session ends.
    if (person !== user) person.token = randomUUID()
  }),

  'GET /api/fenwshop/user/logout': () => undefined,
  'POST /api/fenwshop/user/profile': ({ user, fields }) => {
    changeProfile(user, fields)
    return shopRecord(user)
  },
})
