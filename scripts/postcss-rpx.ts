import type { Declaration, Plugin, Rule } from 'postcss'

/**
 * Sizes in `rpx` are 1/750 of the app's width. They become `cqw`, which measures the container `body`. Browsers of 2022
 * and iPhones with iOS 15 don't know such units, and get a share of the screen instead.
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
      // PostCSS calls `Declaration` again for the changed value, and that call adds the value for older browsers.
      return
    }
    const known = value.replace(/(\d)(?:cq|dv)([wh])\b/g, '$1v$2')
    if (known === value || (declaration.prev() as Declaration | undefined)?.prop === prop) return
    const rule = declaration.parent as Rule
    // For a CSS variable, older browsers accept any value, and would ignore a fallback in the line before it. So the
    // fallback gets a rule of its own.
    if (declaration.variable) rule.after(parse(`@supports not (width:1cqw){${rule.selector}{${prop}:${known}}}`))
    else declaration.cloneBefore({ value: known })
  },
})
