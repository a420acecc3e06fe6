import { ESLint } from 'eslint'
import { expect, test } from 'vitest'

const linter = new ESLint({ overrideConfigFile: 'eslint.config.js' })

test.each([
  ['style a class that another file uses', '<style>.podium b { color: red }</style>', false],
  ['style an element without a class', '<style>b { color: red }</style>', false],
  ['use a class that another file styles globally', '<template><p class="podium" /></template>', false],
  ['style a class of another file below one of its own', '<style>.noted .podium { color: red }</style>', true],
  ['style a class of another file in scoped styles', '<style scoped>.podium { color: red }</style>', true],
  [
    'style a class of a component that it imports',
    "<script>import '@/ui/people/Podium.vue'</script><style>.podium { top: 0 }</style>",
    true,
  ],
])('the lint rule for styles decides correctly whether a page may %s', async (_, code, allowed) => {
  const [result] = await linter.lintText(code.replaceAll('><', '>\n<'), { filePath: 'src/pages/my/noted.vue' })
  expect(result.messages.some(({ ruleId }) => ruleId === 'local/styles')).toBe(!allowed)
})
