import { Hono } from 'hono'
import { html } from 'hono/html'
import { pageLayout } from './layout'

const listPage = (title: string, note: string, rows: [name: string, use: string][]) =>
  pageLayout(
    title,
    html`<h1>${title}</h1>
      <p>${note}</p>
      <ol>
        ${rows.map(([name, use]) => html`<li>${name}<small>${use}</small></li>`)}
      </ol>`,
  )

const collected = listPage('个人信息收集清单', '只在你使用对应功能时收集。', [
  ['手机号', '登录、找回账号'],
  ['位置', '记录跑步、徒步和骑行，查找附近的场馆'],
  ['相机', '动作识别在手机上完成；拍摄头像和上传照片'],
  ['姓名与身份证号', '赛事报名、实名认证'],
  ['身高、体重', '估算运动消耗'],
])

const passedOn = listPage('第三方信息共享清单', '没有你的同意，不会向其他人提供。', [
  ['赛事主办方', '你的报名信息'],
  ['场馆', '预订人的姓名和手机号'],
  ['支付服务', '订单号和金额'],
  ['地图服务', '你查找的地点'],
])

/** The lists of personal data that the app collects and passes on. The app links to them. */
export const personalDataLists = new Hono()
  .get('/people.html', c => c.html(collected))
  .get('/third.html', c => c.html(passedOn))
