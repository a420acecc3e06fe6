import { nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import { useContent } from './content'

it('ignores a late reply about a day that the user no longer looks at', async () => {
  const day = ref('2026-12-29')
  const replies: (() => void)[] = []
  const courts = useContent(
    () => {
      const asked = day.value
      return new Promise<string>(resolve => replies.push(() => resolve(asked)))
    },
    { about: day },
  )
  day.value = '2026-12-30'
  await nextTick()
  for (const reply of replies.reverse()) reply()
  await nextTick()
  expect(courts.data).toBe('2026-12-30')
})
