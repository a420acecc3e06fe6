export type Pictures = string[] | string | null | undefined

/** The addresses of pictures that somebody has sent along. Some servers join them by commas. */
export const picturesIn = (given: Pictures) => (Array.isArray(given) ? given : (given ?? '').split(',').filter(Boolean))
