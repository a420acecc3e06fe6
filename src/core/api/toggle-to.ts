/**
 * Sets a toggle whose endpoint can only reverse it. `send` calls the endpoint, and returns the new state. If that isn't
 * the wanted state, the page had shown an outdated one, and the toggle is reversed once more.
 */
export async function toggleTo(isWanted: boolean, send: () => Promise<boolean>) {
  if ((await send()) === !isWanted) await send()
}
