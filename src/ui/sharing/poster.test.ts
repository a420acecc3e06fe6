import { afterEach, expect, it, vi } from 'vitest'
import { toast } from '@/platform/dialogs'
import { drawPoster } from './poster'

vi.mock('@/platform/dialogs', () => ({ toast: vi.fn() }))
vi.mock('@/platform/files', () => ({
  fileAddress: async (path: string) => path,
  storeFile: async () => 'file:///poster.png',
}))
afterEach(() => vi.unstubAllGlobals())

it("draws the rest of a poster if one of its pictures can't be loaded", async () => {
  const drawn: string[] = []
  const pen = new Proxy<Record<string, unknown>>(
    {
      fillText: (text: string) => drawn.push(text),
      drawImage: ({ src }: { src: string }) => drawn.push(src),
      measureText: (text: string) => ({ width: text.length * 10 }),
    },
    { get: (known, name) => known[String(name)] ?? (() => {}) },
  )
  vi.spyOn(document, 'createElement').mockReturnValue({
    getContext: () => pen,
    toBlob: (drawn: (file: Blob) => void) => drawn(new Blob()),
  } as never)
  vi.stubGlobal(
    'Image',
    class {
      src = ''
      decode = async () => (this.src.includes('broken') ? Promise.reject(new Error('no picture')) : undefined)
    },
  )
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => new Response('picture')),
  )
  Object.assign(document, { fonts: { load: async () => [] } })
  URL.createObjectURL = () => 'blob:copy'

  const box = { x: 0, y: 0, w: 10, h: 10 }
  const path = await drawPoster({ width: 292, height: 427 }, [
    { picture: '/static/line.png', ...box },
    { picture: '/static/broken.png', ...box },
    { picture: 'https://store.example/avatar.png', ...box },
    { text: '一个👟很长的名字', x: 0, y: 0, size: 9, maxWidth: 40 },
  ])
  expect(drawn).toEqual(['/static/line.png', 'blob:copy', '一个…'])
  expect(toast).toHaveBeenCalledTimes(1)
  expect(path).toBe('file:///poster.png')
})
