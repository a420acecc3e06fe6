// @vitest-environment node
import { afterEach, describe, expect, it, vi } from 'vitest'
import { app } from './app'
import { communityOf, hasAsked, join as askToJoin } from './data/people/communities'
import { isFollowing } from './data/people/follows'
import { sampleUsers } from './data/people/people'
import { workouts } from './data/training/workouts'

const post = async (path: string, fields: object, token = '') => {
  const headers = { 'content-type': 'application/json', token }
  const response = await app.request(path, { method: 'POST', headers, body: JSON.stringify(fields) })
  return response.json()
}
const login = (way: string, fields: object) => post(`/addons/miniform/login/${way}`, fields)
const nickname = async (token: string) => {
  const response = await app.request('/addons/miniform/user/index', { headers: { token } })
  return (await response.json()).data?.userInfo.nickname
}

/** Asks for a code and reads it from the reply, as a newcomer does. */
async function codeFor(mobile: string, event = 'mobilelogin'): Promise<string> {
  const { msg } = await post('/addons/miniform/sms/send', { mobile, event })
  return msg.match(/\d{4}/)?.[0] ?? msg
}

describe('signing in', () => {
  afterEach(() => vi.useRealTimers())

  it('signs a user in by mobile number, and creates an account for a new number', async () => {
    const known = await login('mobilelogin', { mobile: '13800138000', captcha: await codeFor('13800138000') })
    const fresh = await login('mobilelogin', { mobile: '13900000001', captcha: await codeFor('13900000001') })

    expect([known.data.status, await nickname(known.data.token)]).toEqual([0, '许青禾'])
    expect(fresh.data.status).toBe(1)
    expect(await nickname(fresh.data.token)).toBeTruthy()
  })

  it('accepts a code sent by SMS only once, and for no more than five minutes', async () => {
    const mobile = '13900000002'
    expect((await login('mobilelogin', { mobile, captcha: '2468' })).code).toBe(0)

    const captcha = await codeFor(mobile, 'bindmobile')
    expect((await login('mobilelogin', { mobile, captcha })).code).toBe(0)

    await codeFor(mobile)
    expect((await login('mobilelogin', { mobile, captcha: '0000' })).msg).toBe('验证码不正确')
    expect((await login('mobilelogin', { mobile, captcha })).code).toBe(1)
    expect((await login('mobilelogin', { mobile, captcha })).code).toBe(0)

    vi.useFakeTimers({ toFake: ['Date'] })
    await codeFor(mobile)
    vi.advanceTimersByTime(5 * 60_000 + 1)
    expect((await login('mobilelogin', { mobile, captcha })).msg).toBe('验证码已过期，请重新获取')
  })

  it('refuses a wrong password, and an empty one if the account has no password', async () => {
    const mobile = '13900000003'
    await login('mobilelogin', { mobile, captcha: await codeFor(mobile) })

    expect((await login('login', { account: '13800138001', password: '654321' })).code).toBe(0)
    expect((await login('login', { account: mobile, password: '' })).code).toBe(0)
    expect((await login('login', { account: 'qinghe@example.com', password: '123456' })).data.token).toBe('sample-qing')
  })

  it('resets a password only once with each code from an SMS', async () => {
    const mobile = '13800138003'
    const { data } = await login('mobileCheck', { mobile, captcha: await codeFor(mobile, 'resetpwd') })
    const reset = (fields: object) => login('resetMobilePwd', { mobile, ...data, ...fields })

    expect((await reset({ password: 'abcdef', newpassword: 'abcdeg' })).msg).toBe('两次密码不一致')
    expect((await reset({ password: 'abcdef', newpassword: 'abcdef', mobile: '13800138004' })).code).toBe(0)
    expect((await reset({ password: 'abcdef', newpassword: 'abcdef' })).code).toBe(1)
    expect((await reset({ password: 'ghijkl', newpassword: 'ghijkl' })).code).toBe(0)
    expect(await nickname('sample-ye')).toBeUndefined()
    expect((await login('login', { account: mobile, password: 'abcdef' })).code).toBe(1)
  })

  it('never creates two accounts for one mobile number or e-mail address', async () => {
    expect(await codeFor('13800138000', 'register')).toBe('该手机号已注册')
    expect((await login('sandEmail', { email: 'qinghe@example.com' })).code).toBe(0)
    const terminal = vi.spyOn(console, 'info').mockImplementation(() => {})
    expect((await login('sandEmail', { email: 'new@example.com' })).msg).toBe('发送成功')
    const [code] = /\d{4}$/.exec(terminal.mock.lastCall?.[0]) ?? []
    const { user } = (await login('emailRegister', { email: 'new@example.com', code })).data
    expect(user.mobile).toBe('')

    // Without a phone number or password, users can only get in again by registering a second time.
    await login('sandEmail', { email: 'new@example.com' })
    expect((await login('emailRegister', { email: 'new@example.com', code })).data.user.id).toBe(user.id)
  })

  it('merges two accounts of a user only after the user agrees', async () => {
    const { user } = (await login('wxAppLogin', { openid: 'wx-1' })).data
    const bind = (mobile: string, code: string) =>
      post('/addons/miniform/v1.user/bindingPhone', { mobile, code }, user.token)
    const join = (code: string, token: string) => post('/addons/miniform/v1.user/bindingHavePhone', { code }, token)

    const code = await codeFor('13800138005', 'bindmobile')
    const refused = await bind('13800138005', code)
    expect([refused.code, refused.msg]).toEqual([0, expect.stringContaining('你已有账号')])
    // The number belongs to another account. Until the user agrees to merge the two accounts, they may send the same
    // code from the SMS again, and nobody else can agree in their place.
    const { data } = await bind('13800138005', code)
    expect((await join(data.code, 'sample-lu')).code).toBe(0)
    const own = { sports_num: '5', sports_timenum: '1500', sports_heats: '300', plate_type: '2' }
    const run = (await post('/api/v1/Outdoor/saveHistory', own, user.token)).data
    await post('/addons/miniform/Followfans/follow', { follow_id: sampleUsers.qing.id }, user.token)
    askToJoin(communityOf(2), user.id)
    expect((await join(data.code, user.token)).data.nickname).toBe('老顾骑行记')
    expect(await nickname(user.token)).toBeUndefined()
    expect((await login('wxAppLogin', { openid: 'wx-1' })).data.user.nickname).toBe('老顾骑行记')
    // What the removed account has done now belongs to the other account.
    expect(workouts.find(({ id }) => id === run)?.person).toBe(sampleUsers.gu.id)
    expect(isFollowing(sampleUsers.gu.id, sampleUsers.qing.id)).toBe(true)
    expect(hasAsked(communityOf(2), sampleUsers.gu.id)).toBe(true)

    const other = (await login('qqAppLogin', { openid: 'qq-1' })).data.user
    const free = await codeFor('13900000004', 'bindmobile')
    await post('/addons/miniform/v1.user/bindingPhone', { mobile: '13900000004', code: free }, other.token)
    expect((await login('qqAppLogin', { openid: 'qq-1' })).data.user.mobile).toBe('13900000004')
  })
})

it('no longer lists users who have deleted their account', async () => {
  const ask = async (path: string, token = 'sample-qing') => {
    const response = await app.request(path, { headers: { token } })
    return [response.status, JSON.stringify(await response.json())] as const
  }
  const lists = [
    '/api/v1/my/Home/index',
    '/addons/miniform/Followfans/myAttention',
    '/api/v1/Information/messageList',
    '/api/v1/Notification/dynamic?status=0',
    '/addons/miniform/Community/dynamicList',
    '/api/v1/find/Engagement/personalList?status=0',
    '/api/v1/find/Engagement/personalList?status=1',
    '/api/v1/find/sports_group/members?id=1',
    '/api/v1/find/sports_group/membervital?id=1',
    '/addons/miniform/signin/rank',
  ]
  await ask('/addons/miniform/login/localNumber', 'sample-zhe')
  expect((await ask('/addons/miniform/login/cancellationNumber', 'sample-zhe'))[1]).toContain('验证码不正确')
  expect((await ask('/api/v1/Information/messageList'))[1]).toContain('早八跑团阿哲')
  expect((await ask('/addons/miniform/login/cancellationNumber?captcha=2468', 'sample-zhe'))[1]).toContain('注销成功')
  for (const list of lists) {
    const [status, answer] = await ask(list)
    expect([list, status, answer.includes('早八跑团阿哲')]).toEqual([list, 200, false])
  }
  // The user's comments in the shops are deleted, too, and not only shown without a name.
  expect((await ask('/api/fenwshop/find/comments?find_id=1'))[1]).not.toContain('"user":{}')
})

it('hides users from each other if one has blocked the other', async () => {
  const ask = async (path: string, token: string, fields?: object) => {
    if (fields) return post(path, fields, token)
    return (await app.request(path, { headers: { token } })).json()
  }
  const [her, him] = ['sample-man', 'sample-ke']
  const post_id = (await ask('/addons/miniform/Community/dynamicList?limit=50', her)).data.data.find(
    ({ user_id }: { user_id: number }) => user_id === sampleUsers.man.id,
  ).id
  const said = await ask('/addons/miniform/Communitypost/publishComment', him, {
    community_id: post_id,
    content: '我来了',
  })
  expect(said.code).toBe(1)
  const heard = async () => JSON.stringify(await ask('/api/v1/Notification/dynamic?status=0', her))
  expect(await heard()).toContain('我来了')

  await ask(`/api/v1/Miniform/pullBlack?follow_id=${sampleUsers.ke.id}`, her)
  expect(await heard()).not.toContain('我来了')
  const comments = `/addons/miniform/Communitypost/dynamicCommentList?dynamic_id=${post_id}`
  expect(JSON.stringify(await ask(comments, her))).not.toContain('我来了')
  // A challenge shows its author's phone number. Users whom the author has blocked must not see the challenge.
  const challenges = '/api/v1/find/Engagement/groupList?status=0'
  expect(JSON.stringify(await ask(challenges, her))).toContain(sampleUsers.man.nickname)
  expect(JSON.stringify(await ask(challenges, him))).not.toContain(sampleUsers.man.nickname)
  const matchComments = '/addons/match/comment/list?match_id=5&limit=50'
  expect(JSON.stringify(await ask(matchComments, sampleUsers.lu.token))).toContain(sampleUsers.ke.nickname)
  expect(JSON.stringify(await ask(matchComments, her))).not.toContain(sampleUsers.ke.nickname)
  const refused: [path: string, fields?: object][] = [
    [`/addons/miniform/Community/dynamicDetails?dynamic_id=${post_id}`],
    [comments],
    ['/addons/miniform/Communitypost/publishComment', { community_id: post_id, content: '还是我' }],
    ['/addons/miniform/Community/communityLike', { dynamicID: post_id, type: '8' }],
    ['/addons/miniform/Followfans/follow', { follow_id: sampleUsers.man.id }],
    ['/api/v1/Information/send', { receiver_id: sampleUsers.man.id, content: '在吗' }],
  ]
  for (const [path, fields] of refused)
    expect(await ask(path, him, fields), path).toMatchObject({ code: 0, msg: '对方已将你拉黑' })
})

it('shows the phone numbers of an accepted challenge only to the two opponents', async () => {
  const told = async (token: string) => {
    const { data } = await (
      await app.request('/api/v1/find/Engagement/personalList?status=1', { headers: { token } })
    ).json()
    return data.data.some(({ tel, opponent_tel }: Record<string, string>) => tel || opponent_tel)
  }
  expect([await told('sample-man'), await told('sample-lu')]).toEqual([true, false])
})
