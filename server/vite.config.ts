import { pathToFileURL } from 'node:url'
import { defineConfig } from 'vite'

/**
 * Builds the servers as one file, which starts ten times faster than the sources. This matters, as each test file in
 * tests/ starts servers of its own.
 */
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
  // In this folder, the built file finds the installed packages.
  build: { ssr: 'server/main.ts', outDir: 'node_modules/.vite/servers' },
})
