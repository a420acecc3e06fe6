import { beforeEach, expect, it, vi } from 'vitest'
import { busySign } from '@/platform/dialogs'
import { download, request } from '@/platform/http'
import { share } from '@/platform/share'
import { shareWalkingEvent } from './parkour'

vi.mock('@/platform/share', () => ({ share: vi.fn(async () => {}) }))
vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn(), download: vi.fn() }))

const walk = {
  share_title: '环湖走',
  share_wenan: '一起来',
  share_icon: '/icon.png',
  share_link: 'https://city.example/7',
}
const web = { path: 'https://city.example/walk?data={"id":7,"token":"secret"}&timestamp=1', title: '环湖走' }
const texts = { summary: '我走完了', imageUrl: 'https://city.example/me.png' }

beforeEach(() => {
  vi.mocked(share).mockClear()
  vi.mocked(request)
    .mockReset()
    .mockResolvedValue({ statusCode: 200, header: {}, data: { code: 1, msg: '发布成功', data: walk } })
  vi.mocked(download).mockReset().mockResolvedValue({ statusCode: 200, tempFilePath: 'file:///kept/1' })
})

it("uses the organisers' text to share a walking event, unless the web page provides its own", async () => {
  await shareWalkingEvent('qq', 7, web)
  await shareWalkingEvent('wechat', 7, web, texts)
  const shared = { kind: 'link', title: '环湖走', href: 'https://city.example/7', imageUrl: 'file:///kept/1' }
  expect(vi.mocked(share).mock.calls).toEqual([
    [{ ...shared, to: 'qq', summary: '一起来' }],
    [{ ...shared, to: 'wechat', summary: '我走完了' }],
  ])
  expect(vi.mocked(download).mock.calls).toEqual([[{ url: '/icon.png' }], [{ url: texts.imageUrl }]])
})

it("posts a web page to the feed without the user's token in its address", async () => {
  const reply = await request({ url: '' })
  const isWaiting: boolean[] = []
  vi.mocked(request).mockImplementation(async () => (isWaiting.push(!!busySign()), reply))
  await shareWalkingEvent(undefined, 7, web, texts)
  expect([isWaiting, busySign()]).toEqual([[true, true], undefined])
  const post = vi.mocked(request).mock.calls.at(-1)![0].data!
  expect(post).toMatchObject({ content: '环湖走', image: '/icon.png', urltype: 3 })
  expect(JSON.parse(decodeURIComponent(String(post.extend)))).toEqual({
    path: 'https://city.example/walk?data={"id":7}&timestamp=1',
    title: '环湖走',
  })
})

it("shares nothing if the event is unknown or its picture can't be loaded", async () => {
  vi.mocked(download).mockResolvedValue({ statusCode: 404, tempFilePath: '' })
  await shareWalkingEvent('qq', 7, web)
  vi.mocked(request).mockResolvedValue({
    statusCode: 200,
    header: {},
    data: { code: 0, msg: '活动不存在', data: null },
  })
  await expect(shareWalkingEvent('qq', 7, web)).rejects.toThrow('活动不存在')
  expect(share).not.toHaveBeenCalled()
})
