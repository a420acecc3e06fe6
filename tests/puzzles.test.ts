import { expect, test } from 'vitest'
import { visit } from './visit'

test('a user spends only one chance on a puzzle piece, although the reply gets lost', async () => {
  const { page, phone } = await visit('/pages/marathon/puzzle/detail?id=14', { signedIn: true })
  await phone.sees('今日剩余3次机会')
  await phone.loseReply('checkTurn')
  const cardsAgain = page.waitForResponse('**/userSelectSpell')
  await phone.tap('翻开拼图')
  await cardsAgain
  await phone.sees('今日剩余2次机会')
  await phone.tap('去完成')
  await phone.tap('开始挑战')
  await phone.isOn('pages/sport/AIVideo')
  await phone.back()
  await phone.sees('今日剩余2次机会')
})

test('a user who leaves a puzzle before the servers reply sees no pop-up on another page', async () => {
  const { page, phone } = await visit('/pages/marathon/puzzle/index?id=14', { signedIn: true })
  await phone.tap('确认卡片前往收集')
  const answer = await phone.holdBack('checkTurn')
  const asked = page.waitForRequest('**/checkTurn')
  await phone.tap('翻开拼图')
  await asked
  await phone.back()
  await phone.isOn('pages/marathon/puzzle/index')
  const cardsAgain = page.waitForResponse('**/userSelectSpell')
  answer()
  await cardsAgain
  await phone.tap('活动规则')
  await phone.sees('规则说明')
})

test('a user claims the prize for a finished puzzle card, and redeems it with a code', async () => {
  const { page, phone } = await visit('/pages/marathon/puzzle/prize?id=21', { signedIn: true })
  await phone.tap('立即领取')
  await page.locator('.prize-box .btn').tap()
  await phone.sees('游泳馆单次票')
  await expect.poll(() => page.locator('.prize-box .btn').textContent()).toContain('已领取')
  await phone.back()
  await phone.tap('立即查看')
  const code = page.locator('.prize-box input')
  // While a word is being typed, a pinyin keyboard puts apostrophes between its syllables. The field must allow that.
  await code.focus()
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ["h'q", "h'q'k"])
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await page.keyboard.insertText('hqk')
  expect(await code.inputValue()).toBe('hqk')
  await code.fill('111111')
  await phone.sees('兑换码不正确')
  await code.fill('246810')
  await phone.sees('兑换成功')
  await phone.tap('立即查看')
  await phone.sees('已发放')
})
