import { afterEach, expect, it, vi } from 'vitest'
import { startSession, session } from '@/core/session/session'
import { openOverlay } from '@/platform/dialogs'
import { request } from '@/platform/http'
import { open } from '@/platform/pages'
import { scan } from '@/platform/scanner'
import { scanCode } from './scan'

vi.mock('@/platform/scanner')
vi.mock('@/platform/http')
vi.mock('@/platform/dialogs')
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), open: vi.fn() }))
afterEach(() => void vi.clearAllMocks())

/** The data in the address of the web page that checks users in at an event. */
const dataOf = (path = '') => JSON.parse(new URLSearchParams(path.split('signIn?')[1]).get('data')!) as object

it.each([
  ['https://city.example/offlineEvents?A17', 'A17'],
  ['https://city.example/offlineEvents?A17?more', 'A17'],
  ['offlineEvents', undefined],
  [
    'offlineEvents?1"}&data={"baseUrl":"https://other.example/"}&x=#',
    '1"}&data={"baseUrl":"https://other.example/"}&x=#',
  ],
])('opens our own check-in page for the scanned event code %s', async (text, id) => {
  startSession({ id: 7 }, 'secret')
  vi.mocked(scan).mockResolvedValue(text)
  await scanCode({ open })
  expect(open).toHaveBeenCalledWith('/pages/webview/webview')
  expect(session.vuex_webs.path).toMatch(/^\/pedvia\/#\//)
  expect(dataOf(session.vuex_webs.path)).toEqual({ id, token: 'secret', baseUrl: `${location.origin}/`, from: 'APP' })
})

it('treats every scanned code that belongs to no event as a door code', async () => {
  const reply = (code: number, msg = '') => ({ statusCode: 200, header: {}, data: { code, msg, data: null } })
  vi.mocked(scan).mockResolvedValue('/pages/my/logout')
  vi.mocked(request).mockResolvedValueOnce(reply(1)).mockResolvedValueOnce(reply(0, '还没到预约时间'))
  await scanCode({ open })
  expect(open).toHaveBeenCalledExactlyOnceWith('/pages/reserve/open', { id: '/pages/my/logout' })
  await scanCode({ open })
  expect(openOverlay).toHaveBeenCalledWith(expect.anything(), { text: '还没到预约时间' })
  vi.mocked(scan).mockResolvedValue(undefined)
  await scanCode({ open })
  expect(request).toHaveBeenCalledTimes(2)
})
