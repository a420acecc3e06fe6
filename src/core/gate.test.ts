import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import { open, topPage, type Page } from '@/platform/pages'
import { readStorage } from '@/platform/storage'
import { isLogin } from './gate'
import { vuex } from './session'

vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/platform/pages', () => ({ open: vi.fn(), topPage: vi.fn(), isOnTop: () => false }))
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('leads a guest to the sign-in page once for two quick taps, and lets a user through', () => {
  const action = vi.fn()
  isLogin(action)
  isLogin(action)
  expect(open).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect([vi.mocked(toast).mock.calls.length, vi.mocked(open).mock.calls]).toEqual([
    1,
    [['/pages/new-login/phoneLogin']],
  ])
  expect([readStorage('agreementshow'), action.mock.calls.length]).toEqual(['true', 0])

  isLogin(action)
  vi.mocked(topPage).mockReturnValue({ id: 2 } as Page)
  vi.advanceTimersByTime(1000)
  expect(open).toHaveBeenCalledTimes(1)

  vuex('vuex_token', 'a')
  isLogin(action)
  expect(action).toHaveBeenCalledTimes(1)
})
