import type { Declaration, Plugin, Rule } from 'postcss'

/**
 * Sizes in `rpx` are 1/750 of the app's width; `body` is the container that `cqw` measures.
 * Browsers of 2022 and iPhones with iOS 15 don't know such units: there the screen is measured.
 */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration, { parse }) {
    const { prop, value } = declaration
    if (value.includes('rpx')) {
      declaration.value = value.replace(
        /(-?[\d.]+)rpx\b/g,
        (_, size: string) => `${Math.round((Number(size) / 7.5) * 1e4) / 1e4}cqw`,
      )
      // It comes here again.
      return
    }
    const known = value.replace(/(\d)(?:cq|dv)([wh])\b/g, '$1v$2')
    if (known === value || (declaration.prev() as Declaration | undefined)?.prop === prop) return
    const rule = declaration.parent as Rule
    // A variable takes any value: a line before it would be of no use.
    if (declaration.variable) rule.after(parse(`@supports not (width:1cqw){${rule.selector}{${prop}:${known}}}`))
    else declaration.cloneBefore({ value: known })
  },
})
