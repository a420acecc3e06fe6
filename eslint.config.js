import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { layers } from './scripts/eslint-layers.js'
import { styles } from './scripts/eslint-styles.js'
import { styleSheets, tokens } from './scripts/eslint-tokens.js'

/** Forbids `new Date` in the app: days and hours are those of the city, wherever the phone is. */
const phoneDates = [
  'error',
  {
    selector: "NewExpression[callee.name='Date']",
    message: 'Use Date.now() for a moment, and src/core/values/dates.ts for days and hours in the city.',
  },
]

export default ts.config(
  { ignores: ['dist', 'public', 'node_modules'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  // Prettier alone decides how code is laid out.
  { rules: vue.configs['no-layout-rules'].rules },
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  { files: ['src/**/*.css'], languageOptions: { parser: styleSheets } },
  // Finds forgotten `await`s. For this, the linter needs the types, which would take a minute longer in .vue files.
  {
    files: ['src/**/*.ts'],
    languageOptions: { parserOptions: { projectService: true } },
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    files: ['src/{pages,ui}/**'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          paths: [
            {
              name: '@/platform/pages',
              importNames: ['open', 'replace', 'back', 'switchTab', 'relaunch'],
              message: 'Take them from usePage(): a page that is no longer on top leads nowhere.',
            },
          ],
        },
      ],
    },
  },
  {
    files: ['src/**'],
    ignores: ['src/core/values/dates.ts'],
    rules: { 'no-restricted-syntax': phoneDates, 'vue/no-restricted-syntax': phoneDates },
  },
  // Forbids browser functions that phones from before 2023 lack.
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/platform/pose-worker.ts', '**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', { name: 'OffscreenCanvas', message: 'Use createCanvas().' }],
      'no-restricted-properties': [
        'error',
        { object: 'URL', property: 'canParse' },
        { object: 'AbortSignal', property: 'timeout' },
        { property: 'roundRect' },
      ],
    },
  },
  { files: ['src/**/*.{vue,css}'], ignores: ['src/ui/theme/**'], rules: { 'local/styles': 'error' } },
  {
    plugins: { local: { rules: { layers, styles, tokens } } },
    rules: {
      'local/layers': 'error',
      'local/tokens': 'error',
      'no-undef': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      // Allows the same unused variables as the type checker does.
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', caughtErrors: 'none', ignoreRestSiblings: true },
      ],
      'vue/no-v-html': 'error',
      'vue/no-restricted-html-elements': ['error', { element: 'main', message: 'The frame of all pages is one.' }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/attributes-order': 'off',
    },
  },
)
