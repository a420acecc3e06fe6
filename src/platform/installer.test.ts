import { expect, test, vi } from 'vitest'
import { hasNewerApp, restartApp, restartIfNewBuild } from './installer'

test('restarts for a new build again after a minute if the older one has started again', async () => {
  vi.useFakeTimers()
  const reload = vi.spyOn(location, 'reload').mockReturnValue()
  const script = document.createElement('script')
  script.setAttribute('src', '/assets/old.js')
  vi.spyOn(document, 'querySelector').mockReturnValue(script)
  const typeOf = (path: string) => (path === '/' ? 'text/html' : 'text/javascript')
  vi.stubGlobal(
    'fetch',
    async (path: string) => new Response('"/assets/new.js"', { headers: { 'content-type': typeOf(path) } }),
  )
  restartApp()
  expect(await hasNewerApp()).toBe(false)
  vi.advanceTimersByTime(60_000)
  void restartIfNewBuild()
  await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2))
})
