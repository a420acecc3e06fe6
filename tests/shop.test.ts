import { expect, test } from 'vitest'
import { people } from '../server/data/people/people'
import { visit } from './visit'

test('a buyer pays for goods from two shops together, and orders them only once, although a reply gets lost', async () => {
  const { page, phone, send } = await visit('/pages/tabBar/index/index', { signedIn: true })
  const unpaid = async () => Number((await (await send('/api/fenwshop/user/refresh', {})).json()).data.order.pay)
  const before = await unpaid()

  // The first goods are in the banner at the top of the page, the others further down.
  await phone.tap('鸢江缓震跑鞋')
  await phone.tap('加入购物车')
  await phone.tap('颜色：珊瑚红')
  await phone.tap('完成')
  await phone.sees('请选择完整规格')
  await phone.tap('尺码：41')
  await phone.tap('完成')
  await phone.sees('已加购物车')
  await phone.back()
  await phone.isOn('pages/tabBar/index/index')
  await phone.tap('轻量徒步背包 18L')
  await phone.tap('加入购物车')
  await phone.tap('颜色：藤紫')
  await phone.tap('完成')
  await phone.sees('已加购物车')
  await phone.tap('购物车')

  await phone.isOn('pages/tabBar/cart/cart')
  await phone.tap('选择栖云户外')
  await phone.sees('去结算(1)')
  await phone.tap('选择栖云户外')
  await phone.tap('全选')
  await phone.tap('去结算(2)')
  await phone.sees('688')

  await page.locator('button', { hasText: '优惠折扣' }).first().tap()
  await phone.tap('立即使用')
  await phone.sees('-¥20')
  await phone.sees('668')

  // This reply lacks the id of the user's coupon, so the app has to find out the id.
  await page.route(
    '**/coupon/receive',
    async route => {
      await route.fetch()
      await route.fulfill({ json: { code: 1, success: true, msg: '', data: null } })
    },
    { times: 1 },
  )
  await page.locator('button', { hasText: '优惠折扣' }).last().tap()
  const coupon = page.locator('.coupon-card', { hasText: '全店九折' })
  await coupon.getByText('立即领取').tap()
  await coupon.getByText('立即使用').waitFor()
  await phone.tap('完成')

  // The servers create the orders, but their reply gets lost.
  await phone.loseReply('order/addOrder')
  await phone.tap('提交订单')
  await phone.sees('没有收到回复')
  await phone.tap('提交订单')
  await phone.sees('合并支付 2个订单')
  await phone.sees('668')
  expect(await unpaid()).toBe(before + 2)

  await page.getByText('合并支付', { exact: true }).tap()
  await phone.tap('支付成功')
  await phone.sees('支付已成功')
  expect(await unpaid()).toBe(before)
  await phone.tap('返回商城首页')
  await phone.tap('购物车')
  await phone.sees('购物车空空如也')
})

test("a user's comment on a shop's post is published only once, although the reply gets lost", async () => {
  const { page, phone } = await visit('/pages/tabBar/find/find', { signedIn: true })
  await phone.tap('上新')
  await phone.tap('六号比赛篮球到货')
  await phone.isOn('pages/apps/find/details/details')
  await phone.tap('关注')
  await phone.sees('已关注')

  await phone.tap('评论')
  await phone.type('说点什么', '室外能打吗')
  await phone.loseReply('find/addComments')
  await phone.tap('发送')
  await phone.sees('没有收到回复')
  await phone.tap('发送')
  await phone.sees('评论成功')
  await phone.tap('评论')
  await phone.sees('室外能打吗')
  expect(await page.getByText('室外能打吗').count()).toBe(1)
  await phone.tap('关闭')

  await page.locator('[data-page$=details] .shop-post-goods button').first().tap()
  await page.getByRole('heading', { name: '六号比赛篮球' }).waitFor()
  await phone.tap('收藏')
  await phone.sees('取消收藏')
  await phone.tap('进店逛逛')
  await phone.isOn('pages/shop/shop')
  await phone.sees('已关注')
})

test('a user without an address has to add one before they can exchange points for goods', async () => {
  const reward = JSON.stringify([{ goods_id: 1, branch: 700, marketPrice: 0 }])
  const newcomer = people.find(({ mobile }) => mobile === '13800138006')
  const { phone } = await visit(`/pages/shops/redeemIntegral?data=${encodeURIComponent(reward)}`, {
    signedIn: newcomer,
  })
  await phone.sees('价格有变化')
  await phone.isOn('pages/user/address/addressManage')
  await phone.type('姓名', '周小满')
  await phone.type('手机号码', '16600138000')
  await phone.tap('选择地区')
  await phone.tap('确定')
  await phone.type('支持智能联想', '江口公园')
  // This address lies in another district than the chosen one, so the form must change the district.
  await phone.tap('槐荫路')
  await phone.sees('东屿区')
  await phone.tap('完成')
  await phone.isOn('pages/shops/redeemIntegral')
  await phone.sees('槐荫路')
})
