import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { phoneOf } from './phone'
import { sessionOf } from './session'
import { visit } from './visit'

type Phone = ReturnType<typeof phoneOf>

/** Sends a request as the user who is signed in on the phone, and returns the data of the reply. */
const requestAsUser = (page: Page, path: string, fields?: object) =>
  page.evaluate(
    async ([path, body]) => {
      const { vuex_token: token } = JSON.parse(localStorage.lifeData) as { vuex_token: string }
      const headers = { token, 'content-type': 'application/json' }
      const reply = await fetch(path!, { method: body ? 'POST' : 'GET', body, headers })
      return ((await reply.json()) as { data: unknown }).data
    },
    [path, fields && JSON.stringify(fields)],
  )

/** Registers a new user, and opens a page of the app for them. */
async function visitAsNewcomer(mobile: string, target: string) {
  const visitor = await visit()
  const token = await visitor.page.evaluate(async mobile => {
    const post = async (path: string, fields: object) => {
      const headers = { 'content-type': 'application/json' }
      const reply = await fetch(`/addons/miniform/${path}`, { method: 'POST', body: JSON.stringify(fields), headers })
      return ((await reply.json()) as { data: { token: string } }).data
    }
    await post('sms/send', { mobile, event: 'mobilelogin' })
    return (await post('login/mobilelogin', { mobile, captcha: '2468' })).token
  }, mobile)
  const { lifeData } = await sessionOf(new URL(visitor.page.url()).origin, { token })
  await visitor.page.evaluate(lifeData => (localStorage.lifeData = lifeData), lifeData)
  const address = new URL(`/#${target}`, visitor.page.url()).href
  await visitor.page.goto('about:blank')
  await visitor.page.goto(address)
  await visitor.phone.isOn(target.split('?')[0]!)
  return visitor
}

const realNameFlag = (page: Page) => page.evaluate(() => localStorage.isRealName as string | undefined)

async function photograph({ page, phone }: { page: Page; phone: Phone }) {
  const shutter = page.locator('.shutter:enabled')
  await shutter.tap()
  await shutter.waitFor({ state: 'detached' })
  await phone.misses('识别中')
}

/** Whether the phone's storage holds the number of somebody's identity card. */
const storesIdNumber = (page: Page) =>
  page.evaluate(() => /[1-9]\d{16}[\dX]/.test(JSON.stringify([{ ...localStorage }, { ...sessionStorage }])))

test('a new user fills in their profile, and loses no input when the app reloads', async () => {
  const { page, phone } = await visitAsNewcomer('13900000001', '/pages/new-login/improveInfo')
  await phone.tap('添加信息')
  await phone.tap('下一步')
  await phone.sees('请选择出生日期')
  await phone.tap('女')
  await page.locator('.pick-field').first().tap()
  await phone.tap('确定')
  await phone.sees('2000-01-01')
  await phone.reload()
  await phone.tap('下一步')
  await phone.isOn('pages/new-login/heightAndWeight')
  await page
    .getByRole('slider')
    .first()
    .evaluate(ruler => ruler.scrollTo({ left: 862.5 }))
  await phone.sees('108')
  await phone.reload()
  await phone.sees('108')
  await phone.tap('下一步')
  for (const sport of ['游泳', '徒步', '太极', '徒步']) await phone.tap(sport)
  await phone.tap('完成')
  await phone.isOn('pages/index/index')
  expect(await requestAsUser(page, '/addons/miniform/user/getUserinfo')).toMatchObject({
    gender: expect.toBeOneOf([2, '2']),
    birthday: '2000-01-01',
    area: '鹭洲区',
    street: '望潮街道',
  })
  const sports = (await requestAsUser(page, '/addons/miniform/user/getUserLike')) as {
    id: number
    check_status: boolean
  }[]
  expect(sports.filter(sport => sport.check_status).map(({ id }) => Number(id))).toEqual([5, 9])
  // The app stores the birthday, too, as it fills in other forms with it.
  await page.waitForFunction(() => String(localStorage.lifeData).includes('2000-01-01'))
})

test('a new user whose session expires can verify their identity without taking the photos again', async () => {
  const visitor = await visitAsNewcomer('13900000002', '/pages/my/certification?id=1')
  const { page, phone } = visitor
  await phone.sees('账户未实名认证')
  await phone.tap('去认证')
  await phone.tap('OCR识别')
  await phone.tap('拍照')
  await photograph(visitor)
  await phone.sees('姓名: 程示例')
  await phone.tap('提交')
  await phone.sees('请填写身份信息')
  await phone.tap('拍照')
  await photograph(visitor)
  await phone.reload()

  await phone.refuse('formRealname', '请登录', 401)
  expect(await storesIdNumber(page)).toBe(true)
  await phone.tap('提交')
  await phone.isOn('pages/new-login/phoneLogin')
  expect(await storesIdNumber(page)).toBe(false)
  await phone.tap('同意Quenlo体育')
  await phone.type('请输入手机号', '13900000002')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.isOn('pages/my/realName')

  await page.route(
    '**/verifySelfieIdNumber*',
    route => route.fulfill({ json: { result: { code: 400, msg: '请摘下口罩' } } }),
    { times: 1 },
  )
  await phone.tap('提交')
  await phone.sees('请摘下口罩')
  expect(await realNameFlag(page)).toBeUndefined()
  await phone.tap('提交')
  await phone.isOn('pages/my/certification')
  await phone.sees('程*例')
  expect(await realNameFlag(page)).toBe('true')
  expect(await storesIdNumber(page)).toBe(false)
})

test('a new user types their name and identity number, and the app derives their birthday and sex', async () => {
  const visitor = await visitAsNewcomer('13900000004', '/pages/my/realName')
  const { page, phone } = visitor
  await page.getByLabel('姓名').fill('阿依古丽•买买提')
  await page.getByLabel('身份证号码').fill('653101 20110509 002x')
  await phone.tap('汉')
  await phone.tap('维吾尔')
  await phone.tap('确定')
  await phone.tap('拍照')
  await photograph(visitor)
  const filed = page.waitForRequest('**/formRealname')
  await phone.tap('提交')
  expect((await filed).postDataJSON()).toMatchObject({
    realname: '阿依古丽·买买提',
    nation: '维吾尔',
    brithday: '20110509',
    sex: '女',
  })
  await phone.isOn('pages/index/index')
})

test('a new user photographs their identity card and face, and no identity number is left on the phone', async () => {
  const visitor = await visitAsNewcomer('13900000003', '/pages/my/getCard?type=1')
  const { page, phone } = visitor

  // If the app may not use the camera, the user can choose a photo from the album.
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await phone.tap('拍摄反面')
  await phone.sees('没有相机权限，请在系统设置中允许，或从相册选取')
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '从相册选取' }).tap()
  const picture = await page.context().request.get(new URL('/static/my/card/front.png', page.url()).href)
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await picture.body() })
  await phone.sees('识别成功')
  await phone.tap('提交')
  await phone.sees('请拍摄身份证国徽面照片')

  await phone.reload()
  await phone.tap('拍摄反面')
  await photograph(visitor)
  await phone.tap('拍摄正面')
  await photograph(visitor)
  await phone.tap('提交')
  await phone.sees('2011年02月22日-2031年02月22日')

  await page.route('**/formRealname', route => route.fulfill({ json: { code: 0, msg: '已被占用', data: null } }), {
    times: 2,
  })
  await phone.tap('提交并确认无误')
  await phone.sees('**例、4' + '*'.repeat(16))
  await phone.tap('开始拍摄')
  await photograph(visitor)
  await phone.sees('已被占用')
  expect(await realNameFlag(page)).toBeUndefined()

  await phone.tap('开始拍摄')
  await photograph(visitor)
  await phone.isOn('pages/index/index')
  expect(await realNameFlag(page)).toBe('true')
  expect(await storesIdNumber(page)).toBe(false)
})

test("a runner's personal details stay the same when they change only the e-mail address", async () => {
  const { page, phone } = await visit('/pages/index/index', { signedIn: true })
  const card = {
    name: '许青禾',
    sex: '女',
    nationality: '中国大陆',
    certificates_type: '护照',
    certificates_number: 'E12345678',
    birthday: '1998-04-12',
    province: '澜东省',
    city: 'Quenlo市',
    district: '松陵区',
    email: 'qinghe@example.com',
    blood_type: 'RH',
    address: '学府街道1号',
    dress_size: 'M',
    urgent_people: '陈哲',
    urgent_phone: '13800138001',
  }
  await requestAsUser(page, '/addons/match/sign_up/create', card)
  // The user types before their card is loaded. That text must stay.
  const answer = await phone.holdBack('sign_up/info')
  await page.goto(page.url().replace(/#.*/, '#/pages/my/perInformation'))
  await page.getByLabel('邮箱').fill('qing@example')
  answer()
  await expect.poll(() => page.getByLabel('姓名').inputValue()).toBe('许青禾')
  await phone.tap('提交')
  await phone.sees('邮箱输入错误')
  await page.getByLabel('邮箱').fill('qing@example.com')
  await phone.back()
  await phone.tap('继续填写')
  await phone.tap('提交')
  await phone.isOn('pages/index/index')
  expect(await requestAsUser(page, '/addons/match/sign_up/info', {})).toMatchObject({
    ...card,
    email: 'qing@example.com',
    phone: '13800138000',
  })
})
