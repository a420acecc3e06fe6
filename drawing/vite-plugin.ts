import { existsSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Plugin, type ResolvedConfig } from 'vite'
import type * as Render from './render'

const RENDER_MODULE = fileURLToPath(new URL('render.ts', import.meta.url))

const missingPicture = (path: string) =>
  '<svg xmlns="http://www.w3.org/2000/svg" width="160" height="160" viewBox="0 0 160 160">' +
  '<path d="M0 0h160v160H0z" fill="#f0f"/><foreignObject width="160" height="160">' +
  `<p xmlns="http://www.w3.org/1999/xhtml" style="font:bold 16px monospace;word-break:break-all;margin:8px">${path}</p>` +
  '</foreignObject></svg>'

/**
 * Serves the pictures that drawing/pictures describes. In development, they are drawn on demand. A build writes them as
 * files beside the app.
 */
export function pictures(): Plugin {
  let config: ResolvedConfig
  const isReal = (path: string) => existsSync(join(config.publicDir, path))

  return {
    name: 'pictures',
    configResolved(resolved) {
      config = resolved
    },

    configureServer(server) {
      server.middlewares.use(async (request, response, next) => {
        const [path = ''] = request.url?.split('?') ?? []
        if (!/^\/static\/[\w/@-]+\.(png|jpe?g|gif|svg|webp)$/.test(path) || isReal(path)) return next()
        try {
          const { renderPicture } = (await server.ssrLoadModule(RENDER_MODULE)) as typeof Render
          const picture = await renderPicture(path)
          if (!picture) config.logger.warn(`No row of drawing/pictures describes ${path}`, { timestamp: true })
          response.setHeader('Content-Type', picture?.type ?? 'image/svg+xml')
          response.setHeader('Cache-Control', 'no-cache')
          response.end(picture?.data ?? missingPicture(path))
        } catch (error) {
          next(error)
        }
      })
    },

    async writeBundle({ dir }) {
      const { module } = await runnerImport<typeof Render>(RENDER_MODULE)
      const drawn = module.picturePaths().filter(path => !isReal(path))
      await Promise.all(
        drawn.map(async path => {
          const picture = await module.renderPicture(path)
          const file = join(dir ?? config.build.outDir, path)
          await mkdir(dirname(file), { recursive: true })
          await writeFile(file, picture!.data)
        }),
      )
      config.logger.info(`${drawn.length} pictures drawn`)
    },
  }
}
