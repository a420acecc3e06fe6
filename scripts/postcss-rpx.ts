import type { Plugin } from 'postcss'

/** Sizes in `rpx` are 1/750 of the app's width; `body` is the container that `cqw` measures. */
export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(
      /(-?[\d.]+)rpx\b/g,
      (_, size: string) => `${Math.round((Number(size) / 7.5) * 1e4) / 1e4}cqw`,
    )
  },
})
