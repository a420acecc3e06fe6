/** Sizes of words and icons and the roundness of corners are tokens of src/ui/theme/tokens.css. */
const SCALES = [
  {
    property: /^font(-size)?$/,
    // Giants, one a screen, take what their screen gives them, and so does what is computed.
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

/** Lets the linter see style sheets, in which it has nothing but their text to read. */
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
