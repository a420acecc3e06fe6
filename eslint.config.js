import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Imports go down only: pages → ui → core → platform. */
const below = (folder, ...above) => ({
  files: [`src/${folder}/**`],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [{ regex: `^@/(${above.join('|')})(/|$)`, message: `${folder}/ stands below this.` }],
      },
    ],
  },
})

export default ts.config(
  { ignores: ['dist', 'public', 'node_modules'] },
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    rules: {
      'no-undef': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'vue/no-v-html': 'error',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/html-self-closing': 'off',
      'vue/attributes-order': 'off',
      'vue/html-indent': 'off',
      'vue/html-closing-bracket-newline': 'off',
    },
  },
  below('platform', 'core', 'ui', 'pages'),
  below('core', 'ui', 'pages'),
  below('ui', 'pages'),
)
