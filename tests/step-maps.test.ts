import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

test("a user's move on the map of a challenge costs nothing if the servers refuse the move", async () => {
  const { page, phone } = await visit('/pages/marathon/marathon', { signedIn: true })
  await page.request.post(new URL('/api/v1/Outdoor/saveTreadmill', page.url()).href, {
    headers: { token: sampleUsers.qing.token },
    data: { sports_num: '8.00', sports_timenum: 2900, sports_heats: '560' },
  })
  await phone.tap('澜东大学五地标')
  const left = async () => Number((await page.locator('.move-panel b').first().textContent())!.match(/\d+/)![0])
  await phone.sees('剩余移动机会')
  const chances = await left()
  expect(chances).toBe(2)

  await phone.refuse('userUnlock', '活动维护中')
  const go = page.getByLabel('移动', { exact: true })
  await go.tap()
  await phone.sees('活动维护中')
  expect(await left()).toBe(chances)

  await go.dblclick()
  await page.locator('.picture-viewer, dialog').first().waitFor()
  expect(await left()).toBe(chances - 1)
})
