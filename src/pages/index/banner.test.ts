import { beforeEach, expect, it, vi } from 'vitest'
import { startSession, session } from '@/core/session/session'
import { request } from '@/platform/http'
import type { PageNavigation } from '@/platform/pages'
import { openBanner, type Banner } from './banner'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
const open = vi.fn<PageNavigation['open']>()
const page = { open } as Partial<PageNavigation> as PageNavigation
beforeEach(() => void open.mockClear())

const banner: Banner = {
  title: '夜跑',
  cover: '/a.png',
  img: '/b.png',
  islink: '1',
  link_type: 0,
  url: '/pages/game/active',
}
const ours = `${location.origin}/walk`

it.each<[string, Partial<Banner>, unknown[][]]>([
  ['a page of the app', { islink: 1 }, [['/pages/game/active']]],
  ['nothing if it has no link', { islink: '0' }, []],
  ['an unlocked activity', { activity_ispass: 1, activity_id: 8 }, [['/pages/game/active']]],
  [
    'the password page of an activity that is still locked',
    { activity_ispass: 1, activity_id: 9 },
    [['/pages/sportsmeeting/password', { id: 9, type: 1 }]],
  ],
])('a tap on a banner opens %s', async (_, change, opened) => {
  vi.mocked(request).mockImplementation(async ({ data }) => ({
    statusCode: 200,
    header: {},
    data: { code: 1, msg: '', data: { user_pass_status: data?.id === 8 ? 1 : 0 } },
  }))
  await openBanner({ ...banner, ...change }, page)
  expect(open.mock.calls).toEqual(opened)
})

it("opens a banner's web page, and passes on the id that the banner's address contains", async () => {
  startSession({ id: 7 }, 'secret')
  await openBanner({ ...banner, link_type: 1, url: `${ours}?15` }, page)
  const { path = '', ...rest } = session.vuex_webs
  expect(rest).toEqual({ title: '夜跑', cover: '/b.png', from: 'APP' })
  expect(path).toMatch(/\/walk\?data=\{"id":"15","token":"secret",.*\}&timestamp=\d+$/)

  await openBanner({ ...banner, link_type: '1', url: ours }, page)
  expect(session.vuex_webs.path).toBe(ours)
})
