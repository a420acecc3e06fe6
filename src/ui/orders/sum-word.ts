/** In these states an order has been paid, also where the money went back since. */
const PAID = { venue: [1, 2, 3, 4], shop: [2, 3, 4, 5, 6], points: [1, 2, 3, 4, 5, 6, 7] }

/** What an order's sum is called: only what was paid reads so, also where the servers have yet to hear of it. */
export const sumWord = (kind: keyof typeof PAID, state: number | string, payment?: { isPaid?: true }) =>
  payment?.isPaid || PAID[kind].includes(Number(state)) ? '实付' : '应付'
