import { expect, it, vi } from 'vitest'
import { upload } from '@/platform/http'
import { shop } from '../api/shop'
import { startSession } from '../session/session'
import { uploadTo } from './uploads'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), upload: vi.fn() }))

vi.mock('../api/shop', async original => ({ ...(await original<object>()), shop: { uploadTicket: vi.fn() } }))

const answer = (body: object) => ({ statusCode: 200, header: {}, data: JSON.stringify(body) })

it('uploads each kind of file to the right endpoint', async () => {
  startSession({ id: 7 }, 'mine')
  vi.mocked(upload).mockResolvedValue(answer({ code: 1, msg: '', data: { url: '/uploads/a.png', fullurl: '' } }))
  expect((await uploadTo('main')('a')).url).toBe('/uploads/a.png')
  await uploadTo('race')('a')
  await uploadTo('race', 'video')('a')
  expect(vi.mocked(upload).mock.calls.map(([{ url, name, header }]) => [url, name, header?.token])).toEqual([
    ['/api/Common/upload', 'file', 'mine'],
    ['/addons/match/Combined/leaveImage', 'image[]', 'mine'],
    ['/addons/match/Combined/Video', 'videos', 'mine'],
  ])
  vi.mocked(upload).mockResolvedValue(answer({ code: 0, msg: '文件太大', data: null }))
  await expect(uploadTo('main')('a')).rejects.toThrow('文件太大')
  vi.mocked(upload).mockResolvedValue({ statusCode: 413, header: {}, data: '<html>Too large</html>' })
  await expect(uploadTo('main')('a')).rejects.toThrow('文件太大')
})

it("requests the shop's upload address only once for several files", async () => {
  const ticket = { uploadurl: 'https://store.example/put', storage: 'far', multipart: { key: 'k' } }
  const get = vi.mocked(shop.uploadTicket).mockResolvedValue(ticket)
  const put = vi.mocked(upload).mockResolvedValue(answer({ success: true, data: { fullurl: '/a.png' } }))
  put.mockClear()
  const send = uploadTo('shop')
  const stored = await Promise.all(['a', 'b', 'c'].map(path => send(path)))
  expect([get.mock.calls.length, put.mock.calls.length, stored[0].url]).toEqual([1, 3, '/a.png'])
  expect(put.mock.calls[0][0]).toMatchObject({ url: ticket.uploadurl, formData: { key: 'k' } })
  // The store belongs to somebody else, so it must not get the user's token.
  expect(put.mock.calls[0][0].header).toEqual({})

  for (const uploadurl of ['/common/upload', 'common/upload']) {
    get.mockResolvedValue({ ...ticket, uploadurl })
    await uploadTo('shop')('a')
    expect(put.mock.lastCall?.[0]).toMatchObject({
      url: `${location.origin}/api/common/upload`,
      header: { token: 'mine' },
    })
  }
})
