import { endpoints, refuse, say } from '../../api'
import { checkCode, codes, consumeCode } from '../../data/people/codes'
import { noticeKinds, personByEmail, personByMobile, type Person, type Provider } from '../../data/people/people'

const isMobile = (text: string) => /^1\d{10}$/.test(text)

/** Users who have confirmed their present mobile number, and may now change it. */
const verifiedUsers = new Set<Person>()

/** The linked accounts with which the user can sign in, by the app's names for them. */
const boundTo = ({ third, email }: Person) =>
  ['wechat', 'qq', 'apple', 'email'].filter(kind => (kind === 'email' ? email : third[kind as Provider]))

export default endpoints({
  'GET /api/v1/my/Config/getAppUserNoticeRecord': ({ user }) =>
    say('配置获取成功', Object.fromEntries(noticeKinds.map(kind => [kind, Number(!user.muted.includes(kind))]))),
  // The request doesn't say on or off: each one switches the setting over.
  'POST /api/v1/my/Config/setAppUserNotice': ({ user, fields }) => {
    const kind = noticeKinds.find(kind => kind === fields.type) ?? refuse('没有这项设置')
    user.muted = user.muted.includes(kind) ? user.muted.filter(other => other !== kind) : [...user.muted, kind]
    return say('设置成功')
  },

  'POST /api/v1/my/Config/setReplaceMobileSend': ({ user, fields: { mobile = '' } }) => {
    if (!isMobile(mobile)) refuse('手机号不正确')
    const other = personByMobile(mobile)
    if (other && other !== user) refuse('该手机号已被其他账号使用')
    codes.send('replace', mobile)
    return say('发送成功')
  },
  'POST /api/v1/my/Config/setReplaceMobileCheck': ({ user, fields: { mobile = '', code } }) => {
    if (mobile !== user.mobile) refuse('手机号不正确')
    consumeCode('replace', mobile, code)
    verifiedUsers.add(user)
    return say('验证成功')
  },
  'POST /api/v1/my/Config/setReplaceMobileBinding': ({ user, fields: { mobile = '', code } }) => {
    if (!verifiedUsers.has(user)) refuse('请先验证原手机号')
    checkCode('replace', mobile, code)
    if (personByMobile(mobile)) refuse('该手机号已被使用')
    codes.use('replace', mobile)
    verifiedUsers.delete(user)
    user.mobile = mobile
    return say('绑定成功')
  },

  'POST /api/v1/my/Config/thirdBindingDetail': ({ user }) => say('获取成功', { platform: boundTo(user) }),
  'POST /api/v1/my/Config/setUnbound': ({ user, fields: { third = '' } }) => {
    const bound = boundTo(user)
    if (!bound.includes(third)) refuse('该账号没有绑定')
    if (!user.mobile && bound.length === 1) refuse('请先绑定手机号')
    if (third === 'email') user.email = ''
    else delete user.third[third as Provider]
    return say('解绑成功')
  },
  'POST /api/v1/my/Config/setEmailBinding': ({ user, fields: { email = '', code } }) => {
    if (personByEmail(email)) refuse('该邮箱已被使用')
    consumeCode('email', email, code)
    user.email = email
    return say('绑定成功')
  },

  // Real servers pass the feedback on to the city's office. Here it isn't stored.
  'POST /api/v1/my/Feedback/subsave': () => say('反馈信息已提交'),
})
