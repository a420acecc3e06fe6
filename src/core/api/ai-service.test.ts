import { beforeEach, expect, test, vi } from 'vitest'
import { HttpFailure, request, upload } from '@/platform/http'
import { getIdCardInfo, getPassInfo, getToken, resizedPhotoUrl, uploadImage, verifySelfie } from './ai-service'
import { Refusal } from './failures'
import { startSession } from '../session/session'

vi.mock('@/platform/http', async original => ({ ...(await original()), request: vi.fn(), upload: vi.fn() }))

const TOKEN = 'DA411EB30470A3DDF601B7C11560BE4F'
const answer = <Data>(data: Data) => ({ statusCode: 200, header: {}, data })

beforeEach(() => {
  vi.useFakeTimers({ now: 1_700_000_000_500 })
  startSession({ id: 7, user_id: 42 }, 'a')
})

test('sends signed requests to read an identity card and to compare it with a selfie', async () => {
  expect(getToken()).toBe(TOKEN)
  const reply = { result: { code: '200', msg: '' }, data: { frontResult: { name: null, IDNumber: '4701' } } }
  vi.mocked(request).mockResolvedValue(answer(reply))

  const { frontResult } = await getIdCardInfo(resizedPhotoUrl('https://store/a.jpg', 'webp'))
  expect(frontResult).toMatchObject({ name: '', IDNumber: '4701' })
  const { url, data } = vi.mocked(request).mock.lastCall![0]
  expect(url).toMatch(/\/ai\/recognize_identity_card\/getData$/)
  expect(Object.entries(data!)).toEqual([
    ['app_id', 1001],
    ['time', 1_700_000_001],
    ['token', TOKEN],
    ['user_id', 7],
    ['img_url', 'https://store/a.jpg?x-oss-process=image/resize,p_80/format,webp/quality,q_80'],
    ['side', 'face'],
  ])

  vi.mocked(request).mockResolvedValue(answer({ ...reply, data: null }))
  await expect(getIdCardInfo('a')).rejects.toBeInstanceOf(Refusal)

  await verifySelfie({ idcard: '1', realname: '陈哲', img_url: 'b' }, 5)
  expect(vi.mocked(request).mock.lastCall![0]).toMatchObject({
    url: expect.stringMatching(`verifySelfieIdNumber\\?token=${TOKEN}&app_id=1001&time=5$`),
    data: { app_id: 1001, user_id: 7, idcard: '1', realname: '陈哲', img_url: 'b' },
  })
})

test("names an uploaded photo by the user's id, the time and the photo's number", async () => {
  const photo = { filePath: 'photo.jpg', time: 5 }
  vi.mocked(upload).mockResolvedValueOnce(answer('{"result":{"code":200},"data":{"url":"https://store/a.jpg"}}'))
  expect(await uploadImage({ ...photo, folder: 'face', num: 2 })).toBe('https://store/a.jpg')
  const fields = { object: 'face', file_name: '42-5-2.jpg', PhotoId: 2, bucket: 'tolvar-action', token: TOKEN }
  expect(upload).toHaveBeenLastCalledWith(expect.objectContaining({ formData: expect.objectContaining(fields) }))

  vi.mocked(upload).mockResolvedValueOnce(answer('{"result":{"code":400,"msg":"文件过大"},"data":{}}'))
  await expect(uploadImage({ ...photo, folder: 'ocr' })).rejects.toThrow('文件过大')
  expect(vi.mocked(upload).mock.lastCall![0].formData).toMatchObject({ file_name: '42-5.jpg', PhotoId: undefined })
})

test('returns the identity number of the person whose pass was scanned', async () => {
  const read = (reply: unknown) => {
    vi.mocked(request).mockResolvedValueOnce(answer(reply))
    return getPassInfo('code')
  }
  expect(await read({ result: { code: 0, msg: '' }, data: { idcard: '4705' } })).toBe('4705')
  await expect(read({ data: [] })).rejects.toBeInstanceOf(Refusal)
  await expect(read({ result: { code: 400, msg: '通行码已过期' }, data: null })).rejects.toThrow('通行码已过期')
  for (const broken of [{ result: { code: 500, msg: '系统异常' }, data: null }, '<h1>502 Bad Gateway</h1>'])
    await expect(read(broken)).rejects.toBeInstanceOf(HttpFailure)
})
