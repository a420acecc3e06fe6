/** The states of orders that have been paid, even if the money was refunded later. */
const PAID_STATES = { venue: [1, 2, 3, 4], shop: [2, 3, 4, 5, 6], points: [1, 2, 3, 4, 5, 6, 7] }

/** The label of an order's sum: paid, or still to pay. `payment` is for payments that the servers don't know of yet. */
export const sumLabel = (kind: keyof typeof PAID_STATES, state: number | string, payment?: { isPaid?: true }) =>
  payment?.isPaid || PAID_STATES[kind].includes(Number(state)) ? '实付' : '应付'
