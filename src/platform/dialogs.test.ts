import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import { ask, overlays, toast } from './dialogs'
import Overlays from './Overlays.vue'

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
