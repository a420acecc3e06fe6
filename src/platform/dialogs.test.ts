import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { ask, overlays, toast } from './dialogs'
import Overlays from './Overlays.vue'
import { scan } from './scanner'

test('in older browsers, still shows toasts after a dialog was closed', async () => {
  Reflect.deleteProperty(HTMLElement.prototype, 'showPopover')
  createApp(Overlays).mount(document.body)
  void ask({ content: '确定删除吗？' })
  await nextTick()
  toast('已删除')
  await nextTick()
  overlays.shown[0]!.close()
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull())
  toast('没有网络')
  await nextTick()
  expect(document.body.textContent).toContain('没有网络')
})

test("the scanner doesn't hide the last toast", async () => {
  const topLayer: Element[] = []
  HTMLDialogElement.prototype.showModal = HTMLElement.prototype.showPopover = function () {
    topLayer.push(this)
  }
  createApp(Overlays).mount(document.createElement('div'))
  // On a busy machine, this may take longer than the toast is shown.
  await import('./ScannerView.vue')
  toast('已领取过参赛包')
  await nextTick()
  void scan()
  await vi.waitFor(() => expect(overlays.shown).toHaveLength(1))
  await nextTick()
  expect(topLayer.at(-1)!.className).toContain('toast')
})
