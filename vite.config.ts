import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import Icons from 'unplugin-icons/vite'
import Components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { pictures } from './drawing/vite-plugin.ts'
import { poseFiles } from './scripts/pose/vite-plugin.ts'
import { rpx } from './scripts/postcss-rpx.ts'
import { compileEarly } from './scripts/vite-compile-early.ts'
import { contentPolicy } from './scripts/vite-content-policy.ts'
import { fetchAhead } from './scripts/vite-fetch-ahead.ts'
import { iconFont } from './scripts/vite-icon-font.ts'
import { missingSettings } from './scripts/vite-missing-settings.ts'

const e2eProject = (name: string, env = {}) => ({
  extends: true as const,
  test: {
    name,
    env,
    include: ['tests/*.test.ts'],
    // The release is tried behind nginx, which few have on Windows.
    exclude: process.platform === 'win32' ? ['tests/release.test.ts'] : [],
    globalSetup: 'tests/setup.ts',
    testTimeout: 120_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 30_000 } },
    // Tests that only pass at the second try are listed at the end.
    retry: 1,
  },
})

export default defineConfig({
  // Several servers may run beside each other, each with its own prepared packages.
  cacheDir: `node_modules/.vite/${process.env.PORT ?? 'app'}`,
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  plugins: [
    // Pictures are named by the path at which they are served, never imported.
    vue({ template: { transformAssetUrls: { includeAbsolute: false } }, features: { optionsAPI: false } }),
    pictures(),
    poseFiles(),
    // A tag that begins with "van-" is the screen control of that name or, if there is one, its version in `ui/kit`.
    // All other components are imported.
    Components({
      dirs: [],
      dts: false,
      resolvers: [
        name => (/^Van(Popup|Rate|Tab)$/.test(name) ? `@/ui/kit/${name.slice(3)}.vue` : undefined),
        VantResolver(),
      ],
    }),
    iconFont(),
    // The guard against second taps runs at the first tap, which would otherwise wait until it is compiled.
    compileEarly('second-tap'),
    fetchAhead('page-files', 'v1-table', 'shared'),
    contentPolicy(),
    missingSettings(),
    Icons({ compiler: 'vue3', scale: 1, defaultClass: 'i' }),
  ],
  optimizeDeps: { include: ['vant/es', 'vant/es/*/style/index'] },
  css: { postcss: { plugins: [rpx()] } },
  worker: {
    rolldownOptions: {
      // A service worker only serves addresses below its own, so it must not be in assets/.
      output: {
        // Installed apps ask for the service worker under the name keeper-worker.js.
        entryFileNames: ({ name }) => (name === 'service-worker' ? 'keeper-worker.js' : 'assets/[name]-[hash].js'),
      },
    },
  },
  build: {
    target: 'es2022',
    license: { fileName: 'licenses.md' },
    assetsInlineLimit: 2048,
    rolldownOptions: {
      output: {
        // On a weak network every file costs time, however small it is. So all that the app needs to start is one file,
        // what many pages share is another, and each folder of src/ui is one. Large parts such as maps are separate.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], priority: 3 },
            { name: 'shared', test: /\/(src\/(ui|core|platform)|node_modules)\//, minShareCount: 8, priority: 2 },
            { name: 'icons', test: /^~icons/, minShareCount: 4, priority: 1 },
            {
              name: id => /src\/ui\/([\w-]+)\//.exec(id)?.[1],
              test: /src\/ui\/(?!maps\/map|chat|pictures|sharing)/,
              minShareCount: 2,
            },
          ],
        },
      },
    },
  },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'modules',
          environment: 'happy-dom',
          include: ['{src,server,drawing,scripts}/**/*.test.ts'],
          // On a busy machine, tests may take long.
          testTimeout: 30_000,
          hookTimeout: 30_000,
          // Vant's modules import style sheets, which only Vite can read.
          server: { deps: { inline: ['vant'] } },
        },
      },
      e2eProject('e2e'),
      // The same tests, with servers that reply as loosely as real ones may.
      e2eProject('e2e-loose', { REPLIES: 'loose' }),
      {
        extends: true,
        test: {
          name: 'webkit',
          include: ['tests/webkit/*.test.ts'],
          globalSetup: 'tests/setup.ts',
          testTimeout: 120_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
})
