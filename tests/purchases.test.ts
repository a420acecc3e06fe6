import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { visit } from './visit'

const refuse = (page: Page, path: string, msg: string) =>
  page.route(`**${path}`, route => route.fulfill({ json: { success: false, code: 0, msg, data: null } }), { times: 1 })

test('somebody looks where the parcel is, sends one thing back and gets the money', async () => {
  const { page, phone } = await visit('/pages/tabBar/user/user', { signedIn: true })
  await phone.tap('待收货')
  await phone.tap('查看物流')
  await phone.sees('鹭洲区营业点正在派件')
  await phone.back()
  await phone.tap('确认收货')
  await phone.tap('已收到')
  await phone.sees('没有找到任何订单')
  await phone.tap('全部')

  await page.locator('.shop-order-line', { hasText: '鸢江缓震跑鞋' }).tap()
  await page.locator('.ordered', { hasText: '鸢江缓震跑鞋' }).getByText('退款').tap()
  for (const [row, choice] of [
    ['是否收到货', '已收到货'],
    ['选择退款类型', '退货退款'],
    ['退款的原因', '颜色/尺码不符'],
  ]) {
    await phone.tap(row!)
    await phone.tap(choice!)
  }
  await phone.type('退款金额不能超过', '430')
  await phone.sees('注意：最多￥429')
  await phone.type('退款金额不能超过', '429')
  await refuse(page, '/refund/addApply', '系统繁忙')
  await phone.tap('确认')
  await phone.sees('系统繁忙')
  await phone.tap('确认')
  await phone.sees('等待卖家同意')

  // The form is gone, and the line has its case.
  await phone.back()
  await phone.isOn('pages/user/order/details')
  await phone.tap('退款中')
  await phone.sees('等待买家退货')
  await phone.type('寄回商品的运单号', 'YT7310048')
  await phone.tap('请选择')
  await phone.tap('云途速递')
  await phone.tap('提交运单')
  await phone.sees('等待卖家收取退货')
  await phone.tap('退款历史')
  await phone.sees('已寄回商品，运单号 YT7310048')
  await phone.back()
  await phone.sees('退款完成')
  expect(await page.getByText('关闭退款').count()).toBe(0)
  await phone.tap('退款历史')
  await phone.sees('退款已原路退回')
})

test('somebody reviews what they bought, once, though the reply was lost', async () => {
  const { page, phone } = await visit('/pages/user/order/order?state=4', { signedIn: true })
  await page.locator('.shop-order', { hasText: '保温水壶' }).getByText('评论订单').tap()
  await phone.tap('发布评论')
  await phone.sees('请给店铺评分')
  for (const stars of await page.locator('.shop-score .van-rate').all())
    await stars.locator('[role=radio]').nth(3).tap()
  await phone.type('评价下商品', '不漏水，比图片深一点')
  await page.route(
    '**/order/commentOrder',
    async route => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )
  await phone.tap('发布评论')
  await phone.sees('没有收到回复')
  await phone.tap('发布评论')
  await phone.sees('评论已成功')
  await phone.tap('查看评论')
  await phone.sees('不漏水，比图片深一点')
  expect(await page.locator('.own-reviews article', { hasText: '不漏水' }).count()).toBe(1)
})

test('an order is there to be paid, also where the shop answers it with mere words', async () => {
  const data = JSON.stringify([{ goods_id: 1, number: 1, sku_id: 101, delivery_method: 1 }])
  const { page, phone } = await visit(`/pages/user/order/addorder?type=goods&data=${data}`, { signedIn: true })
  await page.route('**/order/addOrder', async route => {
    await route.fetch()
    await route.fulfill({ json: { code: 1, success: true, msg: '', data: '提交成功' } })
  })
  await phone.tap('提交订单')
  await phone.sees('订单号')
  await phone.sees('429')
})

test('points earned by running buy something, once, and each sum is the sum of its records', async () => {
  const { page, phone, send } = await visit('/pages/my/integral/integral', { signedIn: true })
  const points = async () => Number((await page.locator('.bank-head .big').textContent())!.replace(',', ''))
  await phone.sees('积分记录')
  await page.locator('.bank-offers').getByText('消耗1000千卡').waitFor()
  const before = await points()
  await page.locator('.bank-offers .pill').first().tap()
  await phone.tap('确定')
  await phone.sees('兑换成功')
  await phone.sees('1000千卡兑换1积分')
  await expect.poll(points).toBe(before + 1)

  // Nobody pays an order any more whose time is over, also where the servers have yet to close it.
  await send('/api/v1/zovazovi/index/createOrderOne', { id: 1, number: 1, address_id: 1 })
  await page.route('**/index/orderList', async route => {
    const answer = await route.fetch()
    await route.fulfill({ body: (await answer.text()).replace(/(?<="createtime":"?)\d+/g, '1700000000') })
  })
  await phone.tap('前往积分兑换')
  await phone.tap('运动水壶')
  // An address that didn't come is there all the same.
  await page.route('**/Index/getAddr', route => route.abort(), { times: 1 })
  await phone.tap('立即兑换')
  await phone.tap('重试')
  let orders = 0
  page.on('request', request => void (orders += Number(request.url().endsWith('createOrderOne'))))
  await refuse(page, '/zovazovi/index/pay', '系统繁忙')
  await phone.tap('许青禾')
  await phone.tap('江岸大厦9层')
  await phone.tap('提交订单')
  await phone.sees('系统繁忙')
  // The order that waits goes where the address leads by now.
  await phone.tap('江岸大厦9层')
  await page.locator('.address-card', { hasText: '江岸大厦9层' }).getByLabel('编辑').tap()
  await phone.type('姓名', '林小满')
  await phone.tap('保存')
  await phone.tap('林小满')
  await phone.tap('提交订单')
  await phone.sees('兑换成功')
  expect(orders).toBe(1)
  const made = await send('/api/v1/zovazovi/index/orderList', { status: 1, page: 1 })
  expect(await made.text()).toContain('林小满')
  await phone.back()
  await phone.back()
  await phone.back()
  await expect.poll(points).toBe(before - 799)
  await phone.tap('积分支出')
  await phone.sees('兑换：运动水壶 700ml')
})

test('money leaves the wallet once, though the reply was lost, and the bills add up to what is left', async () => {
  const { page, phone } = await visit('/pages/user/money/money', { signedIn: true })
  await phone.sees('227.00')
  await phone.tap('提现')
  await phone.type('提现金额', '20.5')
  await page.route('**/pay/withdraw', async route => (await route.fetch(), route.abort()), { times: 1 })
  const send = page.locator('.withdrawal .btn')
  await send.tap()
  await phone.sees('没有收到回复')
  await send.tap()
  await phone.sees('请等待后台审核，提交已成功')
  await phone.back()
  await phone.sees('206.50')
  await phone.tap('账单明细')
  await phone.sees('余额 206.50')
  const sums = await page.locator('.bills b.n').allInnerTexts()
  expect(sums.reduce((sum, text) => sum + Number(text), 0)).toBe(206.5)

  await phone.back()
  await page.getByRole('button', { name: '充值', exact: true }).tap()
  await phone.type('充值金额', '1000.50')
  await phone.tap('支付宝')
  await page.locator('.btn', { hasText: '充值' }).tap()
  await phone.tap('支付成功')
  await phone.sees('充值已成功')
  await phone.tap('查看钱包')
  await phone.sees('1207.00')
})
