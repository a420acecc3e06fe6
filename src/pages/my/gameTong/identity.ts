/** "* * 禾": only the last sign of a name is told, and all of a name that has one. */
export const maskedName = (name: string) =>
  [...name].map((sign, at, { length }) => (at < length - 1 ? '* ' : sign)).join('')

/** What begins and ends an identity number, with eleven stars between: "470***********1147". */
export const maskedCard = (card: string) => card && card.slice(0, 3) + '*'.repeat(11) + card.slice(14, 18)
