import { createApp } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { Refusal } from '@/core/api/failures'
import { uploadTo, type StoredFile } from '@/core/content/uploads'
import { choose, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { pickFiles } from '@/platform/pick'
import { useEvidence, type Evidence } from './evidence'
import { useUpload } from './upload'

vi.mock('@/core/content/uploads', () => ({ uploadTo: vi.fn() }))
vi.mock('@/platform/dialogs', () => ({ toast: vi.fn(), choose: vi.fn() }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), useDraft: (draft: object) => draft }))
vi.mock('@/platform/pick', () => ({ pickFiles: vi.fn() }))
vi.mock('@/platform/files', () => ({ fileAddress: async (path: string) => `blob:${path}` }))
afterEach(() => void vi.clearAllMocks())

const OLD = { kind: 'picture', url: '/uploads/old' } as const

/** Fakes uploads. The returned function ends one of them, with success or with a failure. */
function sending() {
  const ends = new Map<string, (failed?: boolean) => Promise<unknown>>()
  const send = vi.fn(
    (path: string, _: unknown, signal?: AbortSignal) =>
      new Promise<StoredFile>((resolve, reject) => {
        signal?.addEventListener('abort', () => reject(new HttpFailure('abort')))
        ends.set(path, async failed => {
          if (failed) reject(new HttpFailure('lost'))
          else resolve({ url: `/uploads/${path}`, fullurl: '' })
          await new Promise(setImmediate)
        })
      }),
  )
  vi.mocked(uploadTo).mockReturnValue(send)
  return (path: string, failed?: boolean) => ends.get(path)!(failed)
}

it('uploads pictures one by one, and returns their addresses in the order shown', async () => {
  const end = sending()
  const photos = useUpload({ start: [OLD] })
  vi.mocked(pickFiles).mockResolvedValueOnce(['a', 'b', 'c'])
  await photos.add()
  expect(pickFiles).toHaveBeenCalledWith(expect.objectContaining({ count: 8 }))
  const isReady = photos.ready()
  photos.remove(photos.files[2])
  await end('a', true)
  expect(uploadTo('main')).not.toHaveBeenCalledWith('b', expect.anything())
  await end('c')
  expect([photos.urls, photos.busy, photos.files[1].failed]).toEqual([['/uploads/old', '/uploads/c'], false, true])
  expect(await isReady).toBe(false)

  void photos.retry(photos.files[1])
  const isReadyNow = photos.ready()
  await new Promise(setImmediate)
  await end('a')
  expect([await isReadyNow, photos.urls]).toEqual([true, ['/uploads/old', '/uploads/a', '/uploads/c']])
})

it('lets the app tell the user why the servers refuse a file', async () => {
  const told = new Promise(resolve => process.once('unhandledRejection', resolve))
  const refusal = new Refusal('文件太大，没有传上去')
  vi.mocked(uploadTo).mockReturnValue(() => Promise.reject(refusal))
  vi.mocked(pickFiles).mockResolvedValueOnce(['film'])
  await useUpload().add()
  expect(await told).toBe(refusal)
})

it('uploads the next file at once if the user removes the present one', async () => {
  sending()
  const files = useUpload()
  vi.mocked(pickFiles).mockResolvedValueOnce(['wrong film', 'photo'])
  await files.add()
  await new Promise(setImmediate)
  files.remove(files.files[0])
  await new Promise(setImmediate)
  expect(vi.mocked(uploadTo('main')).mock.calls.map(([path]) => path)).toEqual(['wrong film', 'photo'])
})

it('after a reload, uploads the pictures of the draft that had not arrived', async () => {
  const end = sending()
  const before = useUpload({ start: [OLD] })
  vi.mocked(pickFiles).mockResolvedValueOnce(['a', 'b'])
  await before.add()
  await end('a', true)
  expect(before.kept.map(({ url }) => url)).toEqual(['/uploads/old', undefined, undefined])

  const after = useUpload({ start: before.kept })
  const isReady = after.ready()
  await new Promise(setImmediate)
  expect(after.files.map(({ address }) => address)).toEqual(['/uploads/old', 'blob:a', 'blob:b'])
  await end('a')
  await end('b')
  expect([await isReady, after.urls]).toEqual([true, ['/uploads/old', '/uploads/a', '/uploads/b']])
})

it('stops uploading the files of a report when its form closes, as the report then uploads them', async () => {
  sending()
  let evidence!: Evidence
  const form = createApp({ setup: () => ((evidence = useEvidence({ allowsVideo: false })), () => null) })
  form.mount(document.createElement('div'))
  vi.mocked(pickFiles).mockResolvedValueOnce(['photo'])
  await evidence.uploads.add()
  await new Promise(setImmediate)
  form.unmount()
  await new Promise(setImmediate)
  expect(evidence.uploads.busy).toBe(false)
})

it.each([
  ['instead', [], '/uploads/film'],
  ['beside', ['/uploads/old'], '/uploads/film'],
] as const)('takes one video and no more if the option "video" is "%s"', async (video, urls, videoUrl) => {
  const end = sending()
  const files = useUpload({ video, start: [OLD] })
  vi.mocked(choose).mockResolvedValue(1)
  vi.mocked(pickFiles).mockResolvedValueOnce(['film'])
  await files.add()
  await end('film')
  expect([files.urls, files.videoUrl, files.isFull]).toEqual([urls, videoUrl, video === 'instead'])
  await files.add()
  expect(toast).toHaveBeenCalledWith('只可上传一个视频')
})
