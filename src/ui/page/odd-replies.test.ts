import { createApp, h, nextTick, shallowReactive } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Pager } from '@/ui/lists/paged-list'
import PagedList from '@/ui/lists/PagedList.vue'
import type { Content } from './content'
import ContentView from './ContentView.vue'

interface Shop {
  city: string | null
}
const cityOf = ({ city }: Shop) => h('p', city!.toUpperCase())

/** Draws a view as the app does: after an error in one component, the others are still drawn. */
function draw(view: () => unknown) {
  const app = createApp({ render: view })
  app.config.errorHandler = () => {}
  const page = document.createElement('div')
  app.mount(page)
  return page
}

test('still shows the other rows of a list if one row can’t be drawn', () => {
  const list = {
    ...{ rows: [{ city: 'a' }, { city: null }, { city: 'c' }], ended: true, busy: false, slow: false },
    ...{ keyOf: () => undefined, start: vi.fn() },
  } as unknown as Pager<Shop>
  const page = draw(() =>
    h(PagedList<Shop>, { list, pull: false }, { default: ({ row }: { row: Shop }) => cityOf(row) }),
  )
  expect([...page.querySelectorAll('li')].map(line => line.textContent)).toEqual(['A', '', 'C'])
})

test('shows a message in place of content that can’t be drawn', async () => {
  const content: Content<Shop> = shallowReactive({ data: { city: null }, slow: false, load: async () => {} })
  const page = draw(() =>
    h('main', [
      h('h1', '店铺'),
      h(ContentView<Shop>, { content }, { default: ({ data }: { data: Shop }) => cityOf(data) }),
    ]),
  )
  await nextTick()
  expect(page.textContent).toMatch(/店铺.*这里的内容不完整.*重试/s)
  content.data = { city: 'b' }
  await nextTick()
  expect(page.textContent).toBe('店铺B')
})
