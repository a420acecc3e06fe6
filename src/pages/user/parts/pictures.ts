export type Pictures = string[] | string | null | undefined

/** Returns the addresses of attached pictures. Some servers join them by commas. */
export const picturesIn = (given: Pictures) => (Array.isArray(given) ? given : (given ?? '').split(',').filter(Boolean))
