import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9 }

test('a staff member can hand a runner only one race kit, however often they tap', async () => {
  const runner = await visit('/pages/my/gameTong/oneGame', { signedIn: sampleUsers.gu, place })
  const due = runner.page.locator('.due:visible')
  await runner.phone.tap('确定')
  const shown = runner.page.locator('.pass-card p b')
  await expect.poll(async () => (await runner.phone.wait(1), shown.textContent())).toMatch(/^\d{8}$/)
  const code = (await shown.textContent())!
  await runner.phone.tap('检录')
  await expect.poll(() => due.textContent()).toContain('装备领取')

  const { page, phone, send } = await visit('/pages/my/workbench/workbench', { signedIn: sampleUsers.mu, place })
  /**
   * Returns how many packs for runners are left in the warehouse. The server tells the number when it refuses a request
   * for too many.
   */
  const kitsLeft = async () => {
    const reply = await send('/addons/match/material_stock/materialStock', { id: 'KIT', type: 2, number: 9999 })
    return Number(/还剩(\d+)个/.exec(await reply.text())?.[1])
  }
  const before = await kitsLeft()
  await page.locator('.workbench-bar').getByText('工作台').tap()
  await phone.tap('领物服务')
  const [check, handOut] = ['资格验证', '领物验证'].map(title =>
    page.locator('.hand-out section', { hasText: title }).locator('form'),
  )
  await check!.locator('input').fill(code)
  await check!.locator('button').tap()
  await phone.sees('可以领取参赛包')

  let sent = 0
  page.on('request', request => (sent += Number(request.url().includes('materialAdd'))))
  const answer = await phone.holdBack('materialAdd')
  await handOut!.locator('input').fill(code)
  await handOut!.locator('button').tap()
  await handOut!.locator('button').tap({ force: true })
  answer()
  await phone.sees('参赛包领取成功')
  expect(sent).toBe(1)
  await handOut!.locator('button').tap()
  await phone.sees('已领取过参赛包')
  expect(await kitsLeft()).toBe(before - 1)

  await runner.phone.back()
  await runner.phone.tap('检录')
  await expect.poll(() => due.textContent()).toContain('物品寄存')
  await runner.page.getByRole('button', { name: '装备领取' }).getByLabel('已完成').waitFor()
})

test("a photo that a staff member takes of a runner's identity card isn't left on the phone", async () => {
  const { page, phone } = await visit('/pages/my/workbench/leadThing?match_id=6', { signedIn: sampleUsers.mu })
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('身份证领取')
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.sees('顾长河')
  const countPhotos = () =>
    page.evaluate(
      () =>
        new Promise<number>(resolve => {
          const opening = indexedDB.open('phone')
          opening.onsuccess = () => {
            const count = opening.result.transaction('files').objectStore('files').count()
            count.onsuccess = () => resolve(count.result)
          }
        }),
    )
  await expect.poll(countPhotos).toBe(0)
})

test("staff who book goods aren't asked about other goods whose booking got no reply", async () => {
  const stock = (id: string, title: string, specs: string) =>
    `/pages/my/workbench/stock?number=2&id=${id}&data=${encodeURIComponent(JSON.stringify({ title, specs }))}`
  const { page, phone } = await visit(stock('W550', '饮用水', '550毫升 24瓶'), { signedIn: sampleUsers.mu })
  await phone.type('物资数量', '4')
  await phone.loseReply('materialStock')
  await phone.tap('提交')
  await phone.sees('没有收到回复')
  // This amount of these goods was already booked earlier.
  await page.evaluate(path => (location.hash = path), stock('CUP', '纸杯', '200毫升 1000只'))
  await phone.sees('纸杯')
  await phone.type('物资数量', '4')
  await phone.tap('提交')
  await phone.sees('出库成功')
})
