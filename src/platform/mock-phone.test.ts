import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.resetModules()
})

/** Starts the app as if it was built for these servers. Returns `overlays`: the dialogs and messages over its pages. */
async function phoneWith(server: string) {
  vi.stubEnv('VITE_APP_URL', server)
  vi.resetModules()
  return (await import('./dialogs')).overlays
}

test('never simulates a sign-in, a payment or a heart rate if the app uses real servers', async () => {
  const overlays = await phoneWith('https://servers.example')
  const { authorise, AccountFailure, biometrics, isProviderSupported, oneTap } = await import('./accounts')
  const { canPay, pay, PaymentFailure } = await import('./payment')
  const { healthKit } = await import('./health')

  await expect(authorise('weixin')).rejects.toThrow(AccountFailure)
  await expect(pay('alipay', 'order')).rejects.toThrow(PaymentFailure)
  expect(await healthKit.authSdk()).toEqual({ code: 0 })
  expect(await healthKit.getHeartData()).toEqual({ heart: -1 })
  expect(await biometrics.verify('facial')).toBe(false)
  vi.stubEnv('VITE_ONE_TAP', '1')
  expect([await oneTap.check(), canPay, isProviderSupported('qq')]).toEqual([false, false, false])
  expect(overlays.shown).toEqual([])
})

test('copies a link that the browser can’t share with another app', async () => {
  const overlays = await phoneWith('https://servers.example')
  const { share } = await import('./share')
  const shared = share({ to: 'qq', kind: 'link', href: 'https://servers.example/walk' })
  await vi.waitFor(() => expect(overlays.shown).toHaveLength(1))
  overlays.shown[0].close(true)
  expect(await shared).toBe(false)
  expect(await navigator.clipboard.readText()).toBe('https://servers.example/walk')
})

test('shows the text if the browser refuses to copy it', async () => {
  const overlays = await phoneWith('https://servers.example')
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  document.execCommand = () => false
  const { copyText } = await import('./system')
  const copied = copyText('SF1234567890')
  await vi.waitFor(() => expect(overlays.shown[0]?.props).toMatchObject({ content: 'SF1234567890' }))
  overlays.shown[0].close(true)
  expect(await copied).toBe(false)
})

test('never simulates a payment in a production build, even if no server is configured', async () => {
  vi.stubEnv('MODE', 'production')
  await phoneWith('')
  expect((await import('./payment')).canPay).toBe(false)
})

test('with the mock server, a sign-in with another app uses the sample account that the user chooses', async () => {
  const overlays = await phoneWith('')
  const { authorise } = await import('./accounts')
  const authorised = authorise('weixin')
  await vi.waitFor(() => expect(overlays.shown).toHaveLength(1))
  overlays.shown[0].close(0)
  expect(await authorised).toMatchObject({ openid: 'sample-zhe' })
})
