import { ESLint } from 'eslint'
import { expect, test } from 'vitest'

const linter = new ESLint({ overrideConfigFile: 'eslint.config.js' })

test.each([
  ['a class that another file has', '<style>.podium b { color: red }</style>', false],
  ['a bare element', '<style>b { color: red }</style>', false],
  ['a class that another file styles at large', '<template><p class="podium" /></template>', false],
  ['the same below a class of its own', '<style>.noted .podium { color: red }</style>', true],
  ['the same in scoped styles', '<style scoped>.podium { color: red }</style>', true],
  [
    'that of a piece which it shows',
    "<script>import '@/ui/people/Podium.vue'</script><style>.podium { top: 0 }</style>",
    true,
  ],
])('a page may style %s: %s', async (_, code, allowed) => {
  const [result] = await linter.lintText(code.replaceAll('><', '>\n<'), { filePath: 'src/pages/my/noted.vue' })
  expect(result.messages.some(({ ruleId }) => ruleId === 'local/styles')).toBe(!allowed)
})
