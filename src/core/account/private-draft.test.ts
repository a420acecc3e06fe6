import { effectScope, nextTick } from 'vue'
import { expect, it } from 'vitest'
import { relaunch, setPageSource, setRoutes } from '@/platform/pages'
import { usePrivateDraft } from './private-draft'
import { routes } from '../routes'
import { startSession, expireSession } from '../session/session'

it('removes private data from the storage when the session ends, and stores it again after a sign-in', async () => {
  setRoutes(routes)
  setPageSource({ load: async () => ({}) })
  startSession({ id: 7 }, 'a')
  const page = relaunch('/pages/my/getCard')!
  const use = () => effectScope().run(() => usePrivateDraft({ number: '' }, page))!
  const written = () => JSON.stringify(page.kept)

  const draft = use()
  draft.number = '440102199902221234'
  expect(written()).toContain(draft.number)

  expireSession()
  await nextTick()
  expect(written()).toBe('{}')
  expect(use().number).toBe('440102199902221234')

  startSession({ id: 7 }, 'a')
  await nextTick()
  expect(written()).toContain(draft.number)
})
