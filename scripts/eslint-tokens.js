/** Text and icon sizes and the radius of corners must be tokens of src/ui/theme/tokens.css. */
const SCALES = [
  {
    property: /^font(-size)?$/,
    // Sizes from 36 px on may be plain numbers, as a page has one such text at most. Computed sizes are allowed, too.
    strays: value =>
      value
        .replace(/\(.*\)/, '')
        .match(/\b[\d.]+px/g)
        ?.filter(size => parseFloat(size) < 36),
    message: 'Take a text size (--t-…) or an icon size (--i-…).',
  },
  {
    property: /^border(-\w+)*-radius$/,
    strays: value => value.match(/\b[\d.]*[1-9][\d.]*(px|rpx|r?em)/g),
    message: 'Take a radius (--r-…).',
  },
]

export const tokens = {
  create: context => ({
    Program() {
      const { text } = context.sourceCode
      const start = context.filename.endsWith('.css') ? 0 : text.search(/^<style/m)
      if (start < 0) return
      for (const { index, 1: property, 2: value } of text.matchAll(/([\w-]+):\s*([^;{}]+);/g)) {
        const scale = index > start && SCALES.find(({ property: name }) => name.test(property))
        if (scale && scale.strays(value)?.length)
          context.report({ loc: context.sourceCode.getLocFromIndex(index), message: scale.message })
      }
    },
  }),
}

/** A parser for style sheets, so that the linter reads them. The rules need only the text, so the program is empty. */
export const styleSheets = {
  parseForESLint: text => ({
    ast: {
      type: 'Program',
      body: [],
      tokens: [],
      comments: [],
      sourceType: 'module',
      range: [0, text.length],
      loc: { start: { line: 1, column: 0 }, end: { line: text.split('\n').length, column: 0 } },
    },
  }),
}
