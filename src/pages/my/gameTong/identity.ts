/** Hides all characters of a name but the last: "* * 禾". */
export const nameOnPass = (name: string) =>
  [...name].map((sign, at, { length }) => (at < length - 1 ? '* ' : sign)).join('')

/** Hides the middle of an identity number, always with eleven stars: "470***********1147". */
export const cardOnPass = (card: string) => card && card.slice(0, 3) + '*'.repeat(11) + card.slice(14, 18)
