import { pathToFileURL } from 'node:url'
import { defineConfig } from 'vite'

/** The servers as one file, which wakes in a tenth of the time: each file of roads brings a world of its own. */
export default defineConfig({
  publicDir: false,
  plugins: [
    {
      name: 'files-beside-sources',
      transform: {
        filter: { code: 'import.meta.url' },
        handler: (code, id) => code.replaceAll('import.meta.url', JSON.stringify(pathToFileURL(id).href)),
      },
    },
  ],
  // There it finds the packages.
  build: { ssr: 'server/main.ts', outDir: 'node_modules/.vite/servers' },
})
