import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { phoneOf } from './phone'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9 }

test('a staff member reports an emergency offline, and it reaches a doctor once the network is back', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.mu, place })
  await phone.sees('望潮桥补给站')
  await phone.tap('任务签到')
  await phone.sees('已到岗')
  await phone.tap('任务完成')
  await phone.sees('确认完成任务？')
  // Another task arrives while the app asks whether the first one is done. The answer must still count for the first.
  await page.route('**/homePageInformation', async route => {
    const response = await route.fetch()
    const { data, ...reply } = await response.json()
    await route.fulfill({ response, json: { ...reply, data: { ...data, id: 999, content: '更紧急的任务' } } })
  })
  await phone.wait(61)
  await phone.sees('更紧急的任务')
  await page.unroute('**/homePageInformation')
  await phone.tap('确定')
  await phone.sees('任务已完成')

  await page.locator('.workbench-bar').getByText('工作台').tap()
  await phone.tap('紧急上报')
  await phone.tap('需要的协助')
  await phone.tap('需要医疗小队')
  await phone.type('请输入事件描述', '选手小腿抽筋，坐在路边')
  await phone.tap('确认提交')
  await phone.sees('未上传或正在上传视频或图片')
  await phone.tap('添加照片或视频')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('图片')
  const buffer = await page.screenshot()
  await phone.loseNetwork()
  await (await chooser).setFiles({ name: 'cramp.png', mimeType: 'image/png', buffer })
  await phone.sees('点击重试')
  await phone.tap('确认提交')
  await phone.sees('1条上报已保存到手机')
  await phone.isOn('pages/my/workbench/workbench')
  const sent = page.waitForRequest('**/emergencyAdd')
  await phone.loseNetwork(false)
  expect((await sent).postDataJSON()).toMatchObject({ assist_num: '5' })
  await phone.misses('1条上报已保存到手机')

  const doctor = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await doctor.phone.sees('坐在路边（苏木上报')
  await doctor.phone.tap('任务签到')
  await doctor.phone.tap('任务完成')
  await doctor.page.locator('dialog').getByText('确定').tap()
  await doctor.phone.misses('坐在路边（苏木上报')
})

test('a referee is asked for confirmation before they switch to another task', async () => {
  const { page, phone } = await visit('/pages/my/workbench/taskList?match_id=6', { signedIn: sampleUsers.ke, place })
  const agree = (question: string) => page.locator('dialog', { hasText: question }).getByText('确定').tap()
  const sent = page.waitForRequest('**/buttonExecution')
  await phone.tap('核对终点计时')
  await phone.tap('任务签到')
  expect((await sent).postDataJSON()).toMatchObject({ match_id: '6', buttonNum: 2 })
  await phone.sees('任务完成')
  await phone.back()

  await phone.tap('确认前三名成绩')
  // The second tap of a double tap must not confirm the question that the first tap has opened.
  await page.getByText('任务签到').dblclick()
  await page.locator('dialog', { hasText: '是否要强制切换' }).getByText('取消').tap()
  await phone.tap('任务签到')
  await phone.sees('任务完成')
  await phone.back()

  await phone.tap('核对终点计时')
  await phone.tap('重新执行')
  await agree('是否重新执行任务')
  await agree('是否要强制切换')
  await phone.sees('任务完成')
})

test('a doctor with many tasks finds the latest call for help among them', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await page.route('**/taskList?*', async route => {
    const id = Number(new URL(route.request().url()).searchParams.get('page'))
    const row = { id, status: 1, buttonStatus: 2, content: `第${id}位求助者` }
    await route.fulfill({ json: { code: 1, msg: '', data: { total: 2, data: [row] } } })
  })
  // A doctor who leaves the panel before their task has loaded is asked about it.
  await phone.sees('在医疗点待命')
  await page.locator('.workbench-bar').getByText('工作台').tap()
  await phone.tap('任务列表')
  await phone.sees('第2位求助者')
})

test("a marshal's report of a violation reaches the referee only once, although the app reloads", async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.yue, place })
  await phone.sees('文津桥路口')
  await page.locator('.workbench-bar').getByText('工作台').tap()
  await phone.tap('违规上报')
  await phone.type('选手号码', 'A1188')
  // Gives the app time to load the kinds of violations: after that, the network is lost.
  await phone.wait(1)
  await phone.loseNetwork()
  await phone.tap('请选择')
  await phone.tap('抄近道')
  await phone.loseNetwork(false)
  await phone.type('请输入违规详情', '在文津桥下穿过草坪')
  await phone.tap('添加照片或视频')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('图片')
  await (await chooser).setFiles({ name: 'lawn.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.hasSent()
  const arrived = new Promise<void>(done => {
    void page.route('**/violationSecurityPlayer', async route => (await route.fetch(), done()), { times: 1 })
  })
  await phone.tap('确认提交')
  await arrived
  await phone.reload()
  await phone.isOn('pages/my/workbench/workbench')
  await phone.sees('上报已送达')

  const referee = await visit('/pages/my/workbench/penaltyList?match_id=6&per_type=2', {
    signedIn: sampleUsers.ke,
    place,
  })
  await referee.phone.sees('在文津桥下穿过草坪')
  expect(await referee.page.getByText('在文津桥下穿过草坪').count()).toBe(1)
  await referee.phone.tap('在文津桥下穿过草坪')
  await referee.phone.tap('同意')
  await referee.phone.refuse('violationAgree', '系统繁忙')
  await referee.phone.tap('确定')
  await referee.phone.sees('系统繁忙')
  await referee.phone.tap('确定')
  await referee.phone.isOn('pages/my/workbench/penaltyList')
  await referee.phone.sees('仲裁通过')
})

test('a marshal closes a road, and is told that others may be reopened, even if the list is filtered', async () => {
  const { page, phone } = await visit('/pages/my/workbench/roadMana?match_id=6', { signedIn: sampleUsers.yue })
  const released: string[] = []
  await page.route('**/getSecurityRoads?*status=*', async route => {
    const body = await (await route.fetch()).json()
    for (const road of body.data.items) if (released.includes(road.road_name)) road.status = 3
    await route.fulfill({ json: body })
  })
  await phone.sees('海棠桥北口')
  await page.evaluate(() => (location.hash = '/pages/my/medal'))
  await phone.isOn('pages/my/medal')
  released.push('文津桥北口')
  await phone.back()
  await phone.sees('可以解封了：文津桥北口')
  await phone.tap('待封锁')
  await phone.misses('海棠桥北口')
  released.push('海棠桥北口')
  await phone.wait(61)
  await phone.sees('可以解封了：海棠桥北口')
  await page.getByRole('button', { name: '封锁', exact: true }).first().tap()
  await page.locator('dialog').getByText('确认', { exact: true }).tap()
  await phone.sees('道路已封锁')
})

test('a referee who resends an edited decision is told if the servers already have the old version', async () => {
  const { page, phone } = await visit('/pages/my/workbench/newPenalty?match_id=6', { signedIn: sampleUsers.ke, place })
  await phone.type('选手号码', 'A1188')
  await phone.tap('请选择')
  await phone.tap('抄近道')
  await phone.type('请输入违规详情', '在折返点前掉头')
  await phone.type('请输入仲裁内容', '取消成绩')
  await phone.tap('添加照片或视频')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('图片')
  const letPhotoGo = await phone.holdBack('leaveImage')
  await (await chooser).setFiles({ name: 'turn.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.locator('.upload-file').waitFor()
  await phone.loseReply('refereeAdd')
  await phone.tap('确认提交')
  letPhotoGo()
  await phone.sees('没有收到回复')
  await phone.type('请输入违规详情', '在折返点前两百米掉头')
  await phone.tap('确认提交')
  await phone.sees('上一次提交已经成功')
})

test("a staff member's application for leave is sent with its photo, even if the upload is slow", async () => {
  const { page, phone } = await visit('/pages/my/workbench/LeaveApplication?match_id=6', { signedIn: sampleUsers.mu })
  const letPhotoGo = await phone.holdBack('leaveImage')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('添加照片或视频')
  await (await chooser).setFiles({ name: 'ankle.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await page.locator('.upload-file').waitFor()
  const sent = page.waitForRequest('**/leaveApply')
  await phone.tap('确认提交')
  letPhotoGo()
  expect((await sent).postDataJSON().image).toContain('/uploads/')
})

test("a runner's offline call for help alerts a doctor once the runner has a connection again", async () => {
  const doctor = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await doctor.phone.sees('2号医疗点')
  await doctor.phone.back()
  await doctor.phone.isOn('pages/index/index')

  const { page, phone, send } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place,
    kept: true,
  })
  await phone.sees('A1025')
  await phone.isKept()
  await phone.isKept('/static/my/contestantInfoDesk/sos.png')
  await phone.loseNetwork()
  await phone.reload()
  await phone.tap('赛中导航')
  await phone.tap('SOS')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('有网络时会自动发送')
  await phone.tap('知道了')
  // A second tab also shows what becomes of the call for help, whichever tab sends it.
  const other = await page.context().newPage()
  await other.goto(new URL('/#/pages/my/contestantInfoDesk/playerService', page.url()).href)
  const another = phoneOf(other, page.context())
  await another.sees('SOS还没有发出')
  await phone.loseNetwork(false)
  await phone.sees('等待医疗救援')
  await another.sees('等待医疗救援')

  await doctor.phone.wait(15)
  await doctor.phone.sees('陈哲需要医疗救助')
  await doctor.phone.tap('知道了')
  await send('/addons/match/help/create', { match_id: 6, lng: 122.9, lat: 31.2, address: '文津桥下' })
  await doctor.phone.wait(15)
  await doctor.phone.sees('陈哲需要医疗救助，文津桥下')
  // Simulates that the workbench has meanwhile shown another race, at which this user isn't a doctor.
  await doctor.page.evaluate(() => localStorage.setItem('medical_identity', '0'))
  await doctor.page.route('**/taskDetails*', async route => {
    const body = (await (await route.fetch()).json()) as { data: object }
    await route.fulfill({ json: { ...body, data: { ...body.data, buttonStatus: 3 } } })
  })
  await doctor.phone.tap('查看任务')
  await doctor.phone.isOn('pages/my/workbench/taskDetail')
  await doctor.phone.tap('任务完成')
  await doctor.phone.sees('是否需要协助')
})

test('a doctor without a network can open the form for emergency reports', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await phone.sees('2号医疗点')
  await phone.back()
  await phone.tap('我的')
  await phone.sees('选手服务台')
  await phone.loseNetwork()
  await phone.tap('工作台')
  await phone.isOn('pages/my/workbench/workbench')
  await page.locator('.workbench-bar').getByText('工作台').tap()
  await phone.tap('紧急上报')
  await phone.sees('请输入事件描述')
})

test('a doctor who is offline is warned that they receive no calls for help', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await phone.sees('2号医疗点')
  await phone.loseNetwork()
  await phone.wait(61)
  await phone.sees('现在收不到求助和新任务')
  await phone.loseNetwork(false)
  await phone.misses('现在收不到求助和新任务')
  await phone.answer('homePageInformation', { code: 0, msg: '您不是本场工作人员' })
  await phone.wait(61)
  await phone.sees('您不是本场工作人员')
  // The app asks again, and the reply takes long. Until it arrives, 您不是本场工作人员 must stay visible.
  await phone.holdBack('homePageInformation')
  await phone.wait(61)
  expect(await page.getByText('您不是本场工作人员').isVisible()).toBe(true)
})

test('a staff member is told to phone 120 if the servers refuse their request for an ambulance', async () => {
  const { page, phone } = await visit('/pages/my/workbench/EmergencyReport?match_id=6', {
    signedIn: sampleUsers.mu,
    place,
  })
  await phone.tap('需要的协助')
  await phone.tap('需要救护车')
  await phone.type('请输入事件描述', '有人晕倒了')
  await phone.tap('添加照片或视频')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('图片')
  await (await chooser).setFiles({ name: 'fall.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.hasSent()
  await phone.refuse('emergencyAdd', '您不是本场工作人员')
  await phone.tap('确认提交')
  await phone.sees('拨打120')
  await phone.tap('知道了')

  // The advice to call 120 also appears if the report could only be sent later, as the network was lost.
  await phone.loseNetwork()
  await phone.tap('确认提交')
  await phone.sees('已保存到手机')
  await phone.refuse('emergencyAdd', '您不是本场工作人员')
  await phone.loseNetwork(false)
  await phone.sees('拨打120')
})

test('a marshal who has left the staff pages of the app is still told of a new task', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.yue, place })
  await phone.sees('文津桥路口')
  await page.locator('.duty-race').tap()
  await phone.tap('冬季半程马拉松')
  await phone.tap('确定')
  await phone.sees('望潮桥南路口')
  await phone.back()
  await phone.isOn('pages/index/index')
  // The network fails while the app starts anew.
  await page.route('**/assets/duty-watch-*.js', route => route.abort(), { times: 1 })
  await phone.reload()
  await phone.sees('网络连接失败')
  await page.route('**/homePageInformation', async route => {
    const { match_id, lng, lat } = route.request().postDataJSON()
    const body = (await (await route.fetch()).json()) as { data: object }
    const news = match_id === '6' && !lng && !lat && { id: 999, content: '去海棠桥维持秩序' }
    await route.fulfill({ json: { ...body, data: { ...body.data, ...news } } })
  })
  await phone.wait(91)
  await phone.sees('去海棠桥维持秩序')
})

test('a marshal who unlocks the phone is told at once of a task that came meanwhile', async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.yue, place })
  await phone.sees('守住路口')
  await phone.putAway()
  await page.route('**/homePageInformation', async route => {
    const { data, ...reply } = await (await route.fetch()).json()
    const news = route.request().postDataJSON().match_id === '6' && { id: 999, content: '去海棠桥维持秩序' }
    await route.fulfill({ json: { ...reply, data: { ...data, ...news } } })
  })
  await phone.wait(61)
  await phone.sees('去海棠桥维持秩序')
  // After another minute, no message about it is left from the time when nobody looked.
  await phone.wait(61)
  await phone.holdBack('homePageInformation')
  await phone.putAway(false)
  // `sees` would also find a message that has vanished while the phone was locked.
  await page.getByText('新任务：去海棠桥维持秩序').waitFor()
})

test('a doctor with two open tabs is told of a call for help in both of them', async () => {
  const { page, phone } = await visit('', { signedIn: sampleUsers.lu, place })
  await phone.isOn('pages/index/index')
  const bench = await page.context().newPage()
  await bench.goto(new URL('/#/pages/my/workbench/workbench', page.url()).href)
  await phoneOf(bench, page.context()).sees('2号医疗点')
  await phoneOf(bench, page.context()).putAway()
  const runner = await visit('/pages/my/my', { signedIn: sampleUsers.zhe })
  await runner.send('/addons/match/help/create', { match_id: 6, lng: 122.9, lat: 31.2, address: '望潮桥下' })
  await phone.wait(61)
  await phoneOf(bench, page.context()).sees('陈哲需要医疗救助，望潮桥下')
  await phone.wait(61)
  await phone.sees('陈哲需要医疗救助，望潮桥下')
})

test("a doctor on duty at several races gets calls for help even from a race that isn't on screen", async () => {
  const { page, phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.zhou, place })
  await phone.sees('5号医疗点')
  // Tasks at the doctor's other races are announced at once. This closes that message.
  await phone.wait(1)
  await phone.tap('知道了')
  await page.locator('.duty-race').tap()
  await phone.tap('冬季半程马拉松')
  await phone.tap('确定')
  await phone.sees('终点医疗点')

  const { send } = await visit('', { signedIn: sampleUsers.man })
  await send('/addons/match/help/create', { match_id: 6, lng: 122.97, lat: 31.2, address: '江口公园' })
  await phone.wait(15)
  await phone.sees('需要医疗救助，江口公园')
})

test('a doctor on duty at several races is told of a call for help made before they open the app', async () => {
  const { send } = await visit('', { signedIn: sampleUsers.man })
  await send('/addons/match/help/create', { match_id: 6, lng: 122.97, lat: 31.2, address: '江口公园东门' })
  const { phone } = await visit('/pages/my/workbench/workbench', {
    signedIn: sampleUsers.zhou,
    place,
    storage: { match_id: '41' },
  })
  await phone.sees('需要医疗救助，江口公园东门')
})

test('a doctor whose session expires is warned that they receive no calls for help', async () => {
  const { phone } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.lu, place })
  await phone.sees('2号医疗点')
  await phone.answer('homePageInformation', { code: 401, msg: '请登录后操作', data: null })
  await phone.wait(61)
  await phone.sees('现在收不到求助和新任务')
  await phone.tap('知道了')
  await phone.isOn('pages/new-login/phoneLogin')
})
