import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { devices } from 'playwright-core'
import { outputOf } from '../../scripts/machine'

/** Starts WebKit on a virtual screen, and controls it by WebDriver, the protocol that all browsers share. */
export async function startWebKit({ width, height }: { width: number; height: number }) {
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', `${width}x${height}x24`], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = (await once(screen.stdio[3]!, 'data')) as [Buffer]
  const port = 20_000 + (process.pid % 20_000)
  const driver = spawn('WebKitWebDriver', [`--port=${port}`], {
    env: { ...process.env, DISPLAY: `:${String(number).trim()}`, LIBGL_ALWAYS_SOFTWARE: '1', LANG: 'C.UTF-8' },
    // Ignores the output: the driver complains about every part of a desktop that is missing here.
    stdio: 'ignore',
  })
  const kill = () => [driver, screen].forEach(process => process.kill())
  process.on('exit', kill)

  async function ask<Answer>(method: string, path: string, body?: object): Promise<Answer> {
    const reply = await fetch(`http://127.0.0.1:${port}/session${path}`, { method, body: body && JSON.stringify(body) })
    const { value } = (await reply.json()) as { value: Answer & { error?: string; message?: string } }
    if (!reply.ok) throw new Error(`${value.error}: ${value.message}`)
    return value
  }

  const { sessionId } = await retryUntilStarted(() =>
    ask<{ sessionId: string }>('POST', '', {
      capabilities: {
        alwaysMatch: {
          'webkitgtk:browserOptions': {
            binary: outputOf('find', '/usr', '-name', 'MiniBrowser', '-path', '*webkit2gtk-4*').split('\n')[0],
            args: [
              '--automation',
              '--full-screen',
              '--geometry=375x812',
              `--user-agent=${devices['iPhone 15'].userAgent}`,
            ],
          },
        },
      },
    }),
  )
  const command = <Answer = void>(method: string, path: string, body?: object) =>
    ask<Answer>(method, `/${sessionId}${path}`, body)

  await command('POST', '/window/rect', { x: 0, y: 0, width, height })

  return {
    go: (url: string) => command('POST', '/url', { url }),
    /** Goes back as the phone's back gesture does: the browser decides which entries of its history it skips. */
    back: () => command('POST', '/back', {}),
    reload: () => command('POST', '/refresh', {}),
    run: <Answer>(script: string, ...args: unknown[]) => command<Answer>('POST', '/execute/sync', { script, args }),
    click: (element: object) => command('POST', `/element/${Object.values(element)[0]}/click`, {}),
    press: (actions: object[]) =>
      command('POST', '/actions', {
        actions: [{ type: 'pointer', id: 'finger', parameters: { pointerType: 'mouse' }, actions }],
      }),
    type: (element: object, text: string) => command('POST', `/element/${Object.values(element)[0]}/value`, { text }),
    screenshot: async () => Buffer.from(await command<string>('GET', '/screenshot'), 'base64'),
    async stop() {
      await command('DELETE', '')
      kill()
    },
  }
}

/** Repeats a request until the driver has started and replies. */
async function retryUntilStarted<Answer>(ask: () => Promise<Answer>) {
  for (let tries = 0; ; tries++) {
    try {
      return await ask()
    } catch (failure) {
      if (tries > 50 || !(failure instanceof TypeError)) throw failure
      await new Promise(resolve => setTimeout(resolve, 200))
    }
  }
}
