/** Every page and sub-window. The table is long, so it comes after the first page. */
export const pageFiles = import.meta.glob<{ default: object }>(['./{pages,ui-kit}/**/*.vue', '!**/parts/**'])
