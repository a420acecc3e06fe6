/** Every other page, and the sub-windows. The table is long, so it comes after the first page. */
export const pageFiles = import.meta.glob<{ default: object }>([
  './{pages,ui-kit}/**/*.vue',
  '!./pages/index/index.vue',
  '!./pages/new-login/phoneLogin.vue',
  '!**/parts/**',
])
