import { expect, it } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import Price from './Price.vue'

it('shows a new price even if the browser translates the page', async () => {
  const yuan = ref(429)
  const box = document.createElement('div')
  createApp({ render: () => h(Price, { yuan: yuan.value }) }).mount(box)
  // A translation replaces every text by an element, unless the page forbids it.
  const texts = document.createTreeWalker(box, NodeFilter.SHOW_TEXT)
  const found: Text[] = []
  while (texts.nextNode()) found.push(texts.currentNode as Text)
  for (const text of found) {
    if (text.parentElement?.closest('[translate=no]')) continue
    text.replaceWith(Object.assign(document.createElement('font'), { textContent: text.data }))
  }

  yuan.value = 558
  await nextTick()
  expect(box.textContent).toBe('¥558')
})
