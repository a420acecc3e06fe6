import { expect, test } from 'vitest'
import { residents } from '../server/world/people/people'
import { races } from '../server/world/raceday/races'
import { visit } from './visit'

const { default: gcoord } = await import('gcoord')

/** Today's course, a place every kilometre or so, as a receiver says it. */
const kilometres = races[0]!.course
  .filter((_, at) => at % 29 === 0)
  .map(place => {
    const [longitude, latitude] = gcoord.transform(place as [number, number], gcoord.GCJ02, gcoord.WGS84)
    return { longitude, latitude, accuracy: 6 }
  })

test('a race from the desk to the finish, on figures and map, through a reload, with a call for help', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: residents.zhe,
    place: kilometres[0],
  })
  const distance = async () => Number(await page.locator('.big:visible').first().textContent())
  const runTo = async (kilometre: number) => {
    await phone.moveTo(kilometres[kilometre]!)
    await phone.wait(11)
    await expect.poll(distance, { timeout: 20_000 }).toBeGreaterThan(kilometre * 0.9)
    expect(await distance()).toBeLessThan(kilometre * 1.1)
  }

  await phone.sees('A1025')
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.isOn('pages/my/contestantInfoDesk/runing')
  await phone.wait(5)
  await phone.sees('跑步中')
  await runTo(2)
  await phone.sees('1:3')

  await phone.tap('赛中导航')
  await phone.isOn('pages/my/contestantInfoDesk/gaming')
  await runTo(4)
  await phone.back()
  await phone.sees('跑步中')
  await phone.reload()
  await phone.sees('跑步中')
  await runTo(5)

  await phone.tap('SOS')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('sos请求已发送')

  await runTo(18)
  await phone.moveTo(kilometres[0]!)
  await phone.wait(22)
  await phone.sees('36.40')
  await phone.tap('返回')
  await phone.isOn('pages/my/contestantInfoDesk/gameNav')
  await phone.back()
  await phone.sees('服务台')
  expect(await page.locator('.due:visible').textContent()).toContain('完赛包领取')
})

test('who leaves a race before it begins is asked twice, and can’t begin it', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', { signedIn: true })
  const agree = () => page.getByRole('button', { name: '确定' }).last().tap()
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.sees('比赛未开始')
  await phone.tap('退赛')
  await agree()
  await phone.sees('且无法恢复本场比赛资格！')
  await page.route('**/Player/quit', async route => (await route.fetch(), route.abort()), { times: 1 })
  await agree()
  await phone.sees('网络')
  await phone.tap('退赛')
  await agree()
  await phone.sees('且无法恢复本场比赛资格！')
  await agree()
  await phone.isOn('pages/my/contestantInfoDesk/playerService')
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.sees('您已退赛')
})
