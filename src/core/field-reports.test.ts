import { beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { clearStorage } from '@/platform/storage'
import { addon } from './api/addon'
import { Refusal, SignInNeeded } from './failures'
import { sendReport, waitingReports } from './field-reports'
import { setSession } from './session'

vi.mock('./api/addon', () => ({
  addon: { playerReport: { reply: vi.fn() }, violationRecord: vi.fn(), SOS: { reply: vi.fn() } },
}))
const post = vi.mocked(addon.playerReport.reply)
const list = vi.mocked(addon.violationRecord)

const report = { match_id: '6', per_type: 1, player_num: 'a1031', vio_content: '没有佩戴号码布' }
const lost = new HttpFailure('request:fail')
const yes = { code: 1, msg: '举报已提交', data: null }

beforeEach(() => {
  vi.useFakeTimers()
  clearStorage()
  setSession('vuex_token', 'token')
  setSession('vuex_user', { id: 7, token: 'token' })
  post.mockReset().mockResolvedValue(yes)
  list.mockReset().mockResolvedValue({ data: [] })
})

test.each([
  ['it got lost on the way there', [], 2],
  ['only the answer got lost', [{ ...report, player_num: 'A1031' }], 1],
])('a report arrives once when %s', async (_, known, posts) => {
  post.mockRejectedValueOnce(lost)
  expect(await sendReport('violation', report)).toBeUndefined()
  expect(waitingReports()).toBe(1)
  list.mockResolvedValue({ data: known })
  await vi.advanceTimersByTimeAsync(11_000)
  expect(waitingReports()).toBe(0)
  expect(post).toHaveBeenCalledTimes(posts)
})

test('a refused report is left to its form', async () => {
  post.mockRejectedValue(new Refusal('选手号码不存在'))
  await expect(sendReport('violation', report)).rejects.toThrow('选手号码不存在')
  expect(waitingReports()).toBe(0)
})

test('who calls for help again has one call, from where they are now, and it waits for a session too', async () => {
  const help = vi.mocked(addon.SOS.reply)
  help.mockRejectedValueOnce(lost).mockRejectedValueOnce(new SignInNeeded()).mockResolvedValue(yes)
  await sendReport('sos', { match_id: 6, lng: 122.8, lat: 31.2 })
  const here = { match_id: 6, lng: 122.9, lat: 31.2 }
  await expect(sendReport('sos', here)).rejects.toThrow(SignInNeeded)
  expect(waitingReports()).toBe(1)
  setSession('vuex_token', 'next token')
  setSession('vuex_user', { id: 7, token: 'next token' })
  await vi.advanceTimersByTimeAsync(11_000)
  expect(waitingReports()).toBe(0)
  expect(help.mock.calls.slice(2)).toEqual([[here]])
})
