/** Picture that says whether staff have approved a document. `unknown` says what to show for any other state. */
export const stampPictureOf = (state: number | string, unknown: 'waiting' | 'agreed') => {
  const stamp = { 0: 1, 1: 3, 2: 2 }[Number(state)] ?? { waiting: 1, agreed: 3 }[unknown]
  return `/static/my/gameTong/NATstatus${stamp}.png`
}
