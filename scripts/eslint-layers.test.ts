import { ESLint } from 'eslint'
import ts from 'typescript-eslint'
import { expect, test } from 'vitest'

const linter = new ESLint({
  overrideConfigFile: 'eslint.config.js',
  // Types are only known for files that exist. This rule needs none.
  overrideConfig: ts.configs.disableTypeChecked,
})

test.each([
  ['src/core/a.ts', "import '@/platform/events'", true],
  ['src/core/a.ts', "import '@/ui/page/TabBar.vue'", false],
  ['src/core/api/a.ts', "import '../../ui/TabBar.vue'", false],
  ['src/core/api/a.ts', "export * from '../../ui/list'", false],
  ['src/core/a.ts', "void import('@/pages/my/clock')", false],
  ['src/platform/share.ts', "import './pages'", true],
  ['src/pages/my/my.vue', "<script setup>import '../sport/parts/Ring.vue'</script>", true],
  ['src/pages/my/my.vue', "<script setup>import '@/pages/my/medal.vue'</script>", false],
  ['src/core/chat.ts', "import type { Frame } from '../../server/frames'; export type F = Frame", true],
  ['src/core/chat.ts', "import '../../server/frames'", false],
  ['server/main.ts', "import '../src/core/config'", false],
  ['drawing/people.ts', "import '@/core/config'", false],
  ['src/main.ts', "import '@/core/routes'", true],
])(
  'the lint rule for layers decides correctly whether the file %s may contain the code %s',
  async (filePath, code, allowed) => {
    const [result] = await linter.lintText(code, { filePath })
    expect(result.messages.filter(message => message.ruleId === 'local/layers')).toHaveLength(allowed ? 0 : 1)
  },
)
