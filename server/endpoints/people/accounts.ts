import { randomUUID } from 'node:crypto'
import { endpoints, listOf, open, photoUrl, recordOf, refuse, say, type Fields } from '../../api'
import { checkCode, codes, consumeCode } from '../../data/people/codes'
import { deleteAccount, mergeAccounts } from '../../data/people/account-data'
import { ownRecord } from '../../data/people/own-record'
import { addPerson, people, personByEmail, personByMobile, type Person, type Provider } from '../../data/people/people'
import { sports } from '../../data/training/sports'

const likes = sports.map(({ id, title, picture }) => ({
  id,
  title,
  icon: photoUrl(`sport-${picture}`),
  icon_check: photoUrl(`sport-${picture}-on`),
}))

const isMobile = (text: string) => /^1\d{10}$/.test(text)
const isEmail = (text: string) => /^\S+@\S+\.\S+$/.test(text)
/**
 * Whether an account has this e-mail address. An account with neither a mobile number nor a password doesn't count: its
 * owner can only get in by registering again.
 */
const isTaken = (email: string) => !!(personByEmail(email)?.mobile || personByEmail(email)?.password)

/** Signs in by mobile number. An unknown number gets a new account. */
function enter(mobile: string) {
  const known = personByMobile(mobile)
  const person = known ?? addPerson({ mobile })
  return { person, status: known ? 0 : 1 }
}

/** Signs in with an account of another app. A new user has no mobile number yet. */
function enterFrom(provider: Provider, openid?: string) {
  if (!openid) refuse('授权信息无效')
  const person =
    people.find(person => person.third[provider] === openid) ?? addPerson({ third: { [provider]: openid } })
  return say('登录成功', { user: ownRecord(person) })
}

function bindTo(user: Person, provider: Provider, openid?: string) {
  if (!openid) refuse('授权信息无效')
  if (people.some(person => person !== user && person.third[provider] === openid)) refuse('该账号已绑定其他用户')
  user.third[provider] = openid
  return say('绑定成功')
}

const openidOf = ({ authResult, userInfo }: Fields) => recordOf(authResult).openid ?? recordOf(userInfo).openId

/**
 * The older sign-in with WeChat. If no user has this WeChat account, returns its id, so that the app can bind it to a
 * mobile number.
 */
const byWechat = open(({ fields: { code } }) => {
  const person = people.find(person => code && person.third.wechat === code)
  return person ? { user: ownRecord(person) } : { third: { platform: 'wechat', openid: code } }
})

/** By session key: the mobile number whose password may be reset. */
const passwordResets = new Map<string, string>()
/** By the code with which the app confirms it: a merge of two accounts. `into` then gets all that belongs to `from`. */
const merges = new Map<string, { from: Person; into: Person }>()

export default endpoints({
  'POST /addons/miniform/sms/send': open(({ fields: { mobile = '', event = '' } }) => {
    if (!isMobile(mobile)) refuse('手机号不正确')
    if (event === 'register' && personByMobile(mobile)) refuse('该手机号已注册')
    if (event === 'resetpwd' && !personByMobile(mobile)) refuse('该手机号尚未注册')
    return say(`验证码：${codes.send(event, mobile)}`)
  }),
  'POST /addons/miniform/ems/send': open(({ fields: { email = '', event = '' } }) => {
    if (!isEmail(email)) refuse('邮箱不正确')
    if (event === 'resetpwd' && !personByEmail(email)) refuse('该邮箱尚未注册')
    return say(`验证码：${codes.send(event, email)}`)
  }),
  'POST /addons/miniform/login/sandEmail': open(({ fields: { email = '' } }) => {
    if (!isEmail(email)) refuse('邮箱不正确')
    if (isTaken(email)) refuse('该邮箱已被使用')
    // This reply doesn't contain the verification code, so the terminal shows it.
    console.info(`发往 ${email} 的验证码：${codes.send('email', email)}`)
    return say('发送成功')
  }),

  'POST /addons/miniform/login/mobilelogin': open(({ fields: { mobile = '', captcha } }) => {
    consumeCode('mobilelogin', mobile, captcha)
    const { person, status } = enter(mobile)
    return say('登录成功', { token: person.token, status })
  }),
  'POST /addons/miniform/login/login': open(({ fields: { account = '', password } }) => {
    const person = personByMobile(account) ?? personByEmail(account)
    if (!person?.password || person.password !== password) refuse('账号或密码不正确')
    return say('登录成功', { token: person.token })
  }),
  'POST /addons/miniform/login/register': open(({ fields: { mobile = '', code, password = '' } }) => {
    if (personByMobile(mobile)) refuse('该手机号已注册')
    consumeCode('register', mobile, code)
    return say('注册成功', { token: addPerson({ mobile, password }).token })
  }),
  'POST /addons/miniform/login/emailRegister': open(({ fields: { email = '', code } }) => {
    if (isTaken(email)) refuse('该邮箱已被使用')
    consumeCode('email', email, code)
    return say('注册成功', { user: ownRecord(personByEmail(email) ?? addPerson({ email })) })
  }),

  // The real carrier tells the servers the number of the phone. Its mock in the app sends the number itself.
  'POST /addons/miniform/login/phoneLogin': open(({ fields }) => {
    const mobile = Object.values(fields).find(value => isMobile(value ?? '')) ?? refuse('未能识别本机号码')
    const { person, status } = enter(mobile)
    return say('登录成功', { user: ownRecord(person), status, phoneNumber: mobile })
  }),
  'POST /addons/miniform/login/wxAppLogin': open(({ fields }) => enterFrom('wechat', fields.openid)),
  'POST /addons/miniform/login/qqAppLogin': open(({ fields }) => enterFrom('qq', fields.openid)),
  'POST /addons/miniform/login/appleLogin': open(({ fields }) => enterFrom('apple', openidOf(fields))),
  'POST /addons/miniform/login/appLogin': byWechat,
  'POST /addons/third/api/callback': byWechat,

  'POST /addons/miniform/login/getWxAppMobile': ({ user, fields }) => bindTo(user, 'wechat', fields.openid),
  'POST /addons/miniform/login/getQqAppMobile': ({ user, fields }) => bindTo(user, 'qq', fields.openid),
  'POST /addons/miniform/login/appleBind': ({ user, fields }) => bindTo(user, 'apple', openidOf(fields)),

  'POST /addons/miniform/v1.user/bindingPhone': ({ user, fields: { mobile = '', code } }) => {
    checkCode('bindmobile', mobile, code)
    const other = personByMobile(mobile)
    if (other && other !== user) {
      const merge = randomUUID()
      merges.set(merge, { from: user, into: other })
      // The code from the SMS stays valid, in case the user first declines to merge the accounts and then agrees.
      refuse('你已有账号，是否绑定已有账号?', { data: { code: merge } })
    }
    codes.use('bindmobile', mobile)
    user.mobile = mobile
    return say('绑定成功', { token: user.token, status: user.birthday ? 0 : 1 })
  },
  'POST /addons/miniform/v1.user/bindingHavePhone': ({ user, fields: { code = '' } }) => {
    const merge = merges.get(code)
    if (!merge || merge.from !== user) refuse('绑定已失效，请重新获取验证码')
    const { from, into } = merge
    mergeAccounts(from, into)
    merges.delete(code)
    codes.use('bindmobile', into.mobile)
    return say('绑定成功', ownRecord(into))
  },

  'POST /addons/miniform/login/mobileCheck': open(({ fields: { mobile = '', captcha } }) => {
    consumeCode('resetpwd', mobile, captcha)
    const session_key = randomUUID()
    passwordResets.set(session_key, mobile)
    return { session_key }
  }),
  'POST /addons/miniform/login/resetMobilePwd': open(({ fields }) => {
    const { mobile = '', password = '', newpassword, session_key = '' } = fields
    const person = personByMobile(mobile)
    if (!person || passwordResets.get(session_key) !== mobile) refuse('验证已失效，请重新获取验证码')
    if (password !== newpassword) refuse('两次密码不一致')
    if (password.length < 6) refuse('请输入不低于6位密码')
    passwordResets.delete(session_key)
    changePassword(person, password)
    return say('重置密码成功')
  }),
  'POST /addons/miniform/login/resetpwd': open(({ fields }) => {
    const { type, mobile = '', email = '', newpassword = '', send } = fields
    const byEmail = type === 'email'
    const person = (byEmail ? personByEmail(email) : personByMobile(mobile)) ?? refuse('该账号尚未注册')
    if (!newpassword) refuse('新密码不能为空')
    consumeCode('resetpwd', byEmail ? email : mobile, send)
    // The token stays the same, so the user stays signed in.
    person.password = newpassword
    return say('修改密码成功')
  }),
  'POST /addons/miniform/login/resetpwds': ({ user, fields: { possword, newpassword = '' } }) => {
    if (user.password !== possword) refuse('原密码不正确')
    if (!newpassword) refuse('新密码不能为空')
    changePassword(user, newpassword)
    return say('修改密码成功')
  },

  'GET /addons/miniform/login/localNumber': ({ user }) => say(`验证码：${codes.send('cancel', user.mobile)}`),
  'GET /addons/miniform/login/cancellationNumber': ({ user, fields: { captcha } }) => {
    consumeCode('cancel', user.mobile, captcha)
    deleteAccount(user)
    return say('注销成功')
  },

  // Without a token, the user is a guest and stays one. A token that has expired gets 401, and the app signs the user
  // out.
  'GET /addons/miniform/user/index': open(({ user, request }) => {
    if (!user) refuse('请登录后操作', { code: request.headers.get('token') ? 401 : 0 })
    return { userInfo: ownRecord(user) }
  }),
  'GET /addons/miniform/user/getUserinfo': ({ user }) => ownRecord(user),
  'POST /addons/miniform/user/profile': ({ user, fields }) => {
    const { nickname, avatar, birthday, gender, region } = fields
    const [province, city, area] = region?.split(/[-,]/) ?? []
    changeProfile(user, { nickname, avatar, birthday, province, city, area, gender: numberOf(gender) })
    return say('保存成功', { userInfo: ownRecord(user) })
  },
  'POST /addons/miniform/user/setProfile': ({ user, fields }) => {
    const { gender, birthday, province, city, area, street } = recordOf(fields.user)
    const { height, weight, like_id } = recordOf(fields.user_field)
    const likes = like_id === undefined ? undefined : listOf(like_id).map(Number)
    changeProfile(user, { birthday, province, city, area, street, likes })
    changeProfile(user, { gender: numberOf(gender), height: numberOf(height), weight: numberOf(weight) })
    return say('保存成功')
  },
  'GET /addons/miniform/user/getLikeList': () => likes,
  'GET /addons/miniform/user/getUserLike': ({ user }) =>
    likes.map(sport => ({ ...sport, check_status: user.likes.includes(sport.id) })),
  'POST /addons/miniform/user/setUserLike': ({ user, fields }) => {
    user.likes = listOf(fields.like_ids).map(Number)
    return say('保存成功')
  },
})

/** Sets a new password and ends all sessions, in case somebody else knew the old one. */
function changePassword(person: Person, password: string) {
  person.password = password
  person.token = randomUUID()
}

const numberOf = (text?: string) => (text ? Number(text) : undefined)

/** Changes the given fields. Undefined ones stay as they are. */
function changeProfile(person: Person, part: Partial<Person>) {
  Object.assign(person, Object.fromEntries(Object.entries(part).filter(([, value]) => value !== undefined)))
}
