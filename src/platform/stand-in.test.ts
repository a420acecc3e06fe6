import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.resetModules()
})

/** A phone whose app was built for these servers. `answer` takes what is laid over the pages away with an answer. */
async function phoneWith(server: string) {
  vi.stubEnv('VITE_APP_URL', server)
  vi.resetModules()
  const { overlays } = await import('./dialogs')
  const said: string[] = []
  return {
    said,
    async answer<Answer>(asked: Promise<Answer>, answer: unknown) {
      await vi.waitFor(() => expect(overlays.laid).toHaveLength(1))
      said.push(JSON.stringify(overlays.laid[0].props))
      overlays.laid[0].close(answer)
      return asked.catch((error: unknown) => error)
    },
  }
}

test('with real servers nobody signs in, pays, shares or has a heart rate by a tap', async () => {
  const { said, answer } = await phoneWith('https://servers.example')
  const { authorise, AccountFailure, biometrics, oneTap } = await import('./accounts')
  const { canPay, pay, PaymentFailure } = await import('./payment')
  const { healthKit } = await import('./health')
  const { share } = await import('./share')

  expect(await answer(authorise('weixin'), 0)).toBeInstanceOf(AccountFailure)
  expect(await answer(pay('alipay', 'order'), 0)).toBeInstanceOf(PaymentFailure)
  expect(await answer(share({ to: 'qq', kind: 'link' }), 0)).toMatchObject({ code: -8 })
  expect(await answer(healthKit.authSdk(), 0)).toEqual({ code: 0 })
  expect(await healthKit.getHeartData()).toEqual({ heart: -1 })
  expect(await answer(biometrics.verify('facial'), 0)).toBe(false)
  expect(said.filter(words => words.includes('此设备不支持'))).toHaveLength(5)
  vi.stubEnv('VITE_ONE_TAP', '1')
  expect([await oneTap.check(), canPay]).toEqual([false, false])
})

test('with the local ones whoever tries the app answers', async () => {
  const { answer } = await phoneWith('')
  const { authorise } = await import('./accounts')
  expect(await answer(authorise('weixin'), 0)).toMatchObject({ openid: 'sample-zhe' })
})
