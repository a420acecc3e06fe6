import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

const card = {
  name: '陈哲',
  sex: '男',
  nationality: '中国大陆',
  certificates_type: '护照',
  certificates_number: 'E12345678',
  birthday: '1995-05-02',
  province: '临海省',
  city: 'Quenlo市',
  district: '鹭洲区',
  email: 'zhe@example.com',
  blood_type: 'O',
  address: '望潮街道1号',
  dress_size: 'L',
  urgent_people: '许青禾',
  urgent_phone: '13800138000',
}

test('a user who signs up as a volunteer again after a lost reply sees that they are already signed up', async () => {
  const { page, phone, send } = await visit('/pages/game/games', { signedIn: sampleUsers.zhe })
  await send('/addons/match/sign_up/create', card)
  await phone.tap('冬季半程马拉松志愿者招募')
  await phone.tap('立即报名')
  const next = page.locator('.btn:not(.off)', { hasText: '下一步' })
  await next.waitFor()
  await phone.type('详细地址', '望潮街道2号')
  // The question whether to leave the form disappears once the form is saved.
  const answer = await phone.holdBack('sign_up/create')
  await next.tap()
  await phone.back()
  await phone.sees('还没有提交')
  answer()
  await phone.isOn('pages/sign/addstation')
  await phone.tap('提交')
  await phone.sees('请选择岗位')
  await page.getByLabel('岗位').tap()
  await phone.tap('终点服务')
  await phone.loseReply('match_user/create')
  await phone.tap('提交')
  await phone.sees('没有收到回复')
  await phone.tap('提交')
  await phone.sees('已报名')
  await phone.isOn('pages/game/games')
  await phone.tap('冬季半程马拉松志愿者招募')
  await phone.sees('已报名')
})

test('a staff member is warned before they resend a supplies report after a lost reply', async () => {
  const { page, phone } = await visit('', {
    signedIn: sampleUsers.mu,
    storage: { siteInfo: JSON.stringify(['1', '望潮桥补给站']) },
  })
  await page.route('**/spotCategory', route => route.abort(), { times: 1 })
  await page.goto(new URL('/#/pages/my/volunteers/materialReport?match_id=6', page.url()).href)
  await phone.tap('物资分类')
  await phone.tap('医疗')
  await phone.tap('物资名称')
  await phone.tap('冷却喷雾')
  await page.getByPlaceholder('请输入', { exact: true }).fill('2')
  await phone.loseReply('consumeLog')
  await phone.tap('提交')
  await phone.sees('没有收到回复')
  await phone.tap('提交')
  await phone.sees('可能已经成功')
})

test('a user uploads a certificate, views it at full size and deletes it', async () => {
  const { page, phone } = await visit('/pages/my/certificate/group', { signedIn: true })
  await phone.sees('秋日江岸线上10公里')
  await phone.tap('上传赛事证书')
  await phone.type('请输入赛事', '东屿环岛赛')
  await phone.type('请输入项目', '公路车组')
  await phone.tap('请选择时间')
  await page.locator('dialog').getByText('确定').tap()
  await phone.tap('提交')
  await phone.sees('证书图片不能为空')
  const arrive = await phone.holdBack('leaveImage')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('上传图片')
  const buffer = await page.screenshot()
  await (await chooser).setFiles({ name: 'certificate.png', mimeType: 'image/png', buffer })
  await page.locator('.upload-file').waitFor()
  await phone.tap('提交')
  // The app waits for the upload of the picture, and then sends the certificate by itself.
  await page.locator('.btn[aria-busy="true"]', { hasText: '提交' }).waitFor()
  arrive()
  await phone.tap('东屿环岛赛')
  await phone.tap('查看大图')
  await page.locator('dialog img').waitFor()
  await phone.back()
  await page.locator('dialog').waitFor({ state: 'detached' })
  await phone.tap('删除')
  await page.locator('dialog').getByText('删除', { exact: true }).tap()
  await phone.misses('东屿环岛赛')
  expect(await page.locator('.certificates .card').count()).toBe(1)
})

test('a volunteer can look at earlier claims for expenses while a receipt is still uploading', async () => {
  const { page, phone } = await visit('/pages/my/volunteers/subsidiesApply?match_id=1', { signedIn: true })
  await phone.type('请输入金额', '31.5')
  await page.getByLabel('发生日期').tap()
  await page.locator('dialog').getByText('确定').tap()
  const arrive = await phone.holdBack('leaveImage')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('上传图片')
  await (await chooser).setFiles({ name: 'receipt.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.locator('.upload-file').waitFor()
  // The phone may close the app during the upload. The receipt must still be there afterwards.
  await phone.reload()
  await page.locator('.upload-file').waitFor()
  await phone.tap('申请记录')
  await phone.sees('去望潮桥试岗')
  arrive()
  await phone.tap('发起提交')
  await phone.hasSent()
  await page.locator('.btn:not(.off)', { hasText: '提交' }).tap()
  await phone.sees('提交成功')
  await phone.tap('申请记录')
  const claim = page.locator('.subsidy', { hasText: '31.50' })
  await claim.locator('img').waitFor()
  await claim.getByText('撤销').tap()
  await phone.tap('确定')
  await claim.getByText('已撤回').waitFor()
})
