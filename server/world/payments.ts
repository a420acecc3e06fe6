/** Orders that the payment apps have reported as paid. */
export const payments = new Set<string>()
