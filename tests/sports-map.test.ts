import { expect, test } from 'vitest'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9, accuracy: 8 }
const MAP_PAGE = '/pages/fitnessInstructor/fitnessInstructor-map'

test('a user finds places on the map by kind or name, and opens the right page for each', async () => {
  const { page, phone } = await visit(MAP_PAGE, { signedIn: true, place })
  const onMap = (name: string) => page.getByAltText(name, { exact: true })
  // The reply to the first search arrives only after the user has searched for something else. The app must ignore it.
  const answer = await phone.holdBack('mapData', asked => asked.includes('cid=2'))
  await phone.tap('健身房')
  await phone.tap('游泳馆')
  await onMap('望潮游泳馆').waitFor()
  const late = page.waitForResponse('**/mapData')
  answer()
  await late
  await onMap('望潮游泳馆').tap()
  await phone.sees('营业时间：')
  expect(await onMap('南浦百姓健身房').count()).toBe(0)
  await phone.tap('前往查看详情')
  await phone.isOn('pages/venue/venueDetails')
  await phone.back()
  await phone.tap('关闭')

  await phone.tap('更多')
  await phone.tap('骑行路线')
  await onMap('环城单车线').waitFor()
  // Removes `datatype`, the kind of the found place, from the reply, as real servers don't send it.
  await page.route('**/mapSearch', async route => {
    const text = await (await route.fetch()).text()
    await route.fulfill({ contentType: 'application/json', body: text.replaceAll('"datatype"', '"other"') })
  })
  await phone.type('请输入', '澄湖慢跑圈')
  await page.keyboard.press('Enter')
  await phone.tap('澄湖慢跑圈')
  await phone.refuse('mapPointDetail', '系统繁忙，请稍后再试')
  await phone.tap('前往查看详情')
  await phone.sees('系统繁忙')
  await phone.tap('前往查看详情')
  await phone.isOn('pages/SportsRoute/detailsNvue')
  await phone.back()
  await phone.isOn(MAP_PAGE)
  // In this browser, the escape key does what the back key does on a phone.
  await page.keyboard.press('Escape')
  await phone.isOn('pages/index/index')
})

test('a user is told if a search for a fitness station finds nothing', async () => {
  const { page, phone } = await visit('/pages/monitoring/monitoring', { signedIn: true, place })
  await phone.sees('望潮大道体质监测站')
  await phone.type('搜索体质监测站', '钟楼路')
  await phone.misses('望潮大道体质监测站')
  // Some servers send `null` instead of an empty list.
  const nothing = { json: { code: 1, msg: '', data: null } }
  await page.route('**/Assessment/index*', route => route.fulfill(nothing), { times: 1 })
  await phone.type('搜索体质监测站', '钟楼路没有')
  await phone.sees('没有找到匹配的')
  await phone.tap('钟楼路体质监测站')
  const collected = page.getByRole('button', { name: '收藏', pressed: true })
  await phone.tap('收藏')
  await collected.waitFor()
  await phone.back()
  await phone.tap('钟楼路体质监测站')
  await collected.waitFor()
})
