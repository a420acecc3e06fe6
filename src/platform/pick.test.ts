import { afterEach, expect, test, vi } from 'vitest'
import { busySign } from './dialogs'
import { readFile } from './files'
import { pickFiles, scaleFor } from './pick'

vi.mock('./strip-location', () => ({ withoutLocation: async () => new Blob(['without a location']) }))

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function choose(file: File) {
  const input = document.querySelector('input')!
  Object.defineProperty(input, 'files', { value: [file] })
  input.dispatchEvent(new Event('change'))
}
const photo = new File(['photo'], 'run.jpg', { type: 'image/jpeg' })

test('in older browsers, detects by the next tap that the user has closed the photo picker', async () => {
  vi.useFakeTimers()
  Reflect.deleteProperty(HTMLElement.prototype, 'popover')
  const answered = vi.fn()
  void pickFiles().then(answered)
  await vi.advanceTimersByTimeAsync(300)
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(answered).not.toHaveBeenCalled()
  dispatchEvent(new Event('pointerdown'))
  await vi.advanceTimersByTimeAsync(0)
  expect(answered).toHaveBeenCalledWith([])
})

test('blocks taps while picked photos are being reduced, as a form would go out without them', async () => {
  void pickFiles()
  choose(photo)
  await vi.waitFor(() => expect(busySign()).toBeDefined())
})

test('stores a picked photo without the place where it was taken', async () => {
  class LoadedImage {
    onload = () => {}
    set src(_: string) {
      queueMicrotask(() => this.onload())
    }
  }
  vi.stubGlobal('Image', LoadedImage)
  const picked = pickFiles()
  choose(photo)
  const [path] = await picked
  expect(await (await readFile(path))?.text()).toBe('without a location')
})

test('reduces photos, but keeps long screenshots readable', () => {
  expect(scaleFor(1440, 4320, 3240)).toBe(1 / 3)
  expect(scaleFor(1440, 1080, 15_000)).toBe(2 / 3)
  expect(scaleFor(1440, 640, 480)).toBe(1)
})
