/**
 * Sets a toggle whose endpoint only reverses it, and returns the new state. If that isn't the wanted one, the servers
 * had another state than the page, and the toggle is reversed once more.
 */
export async function toggleTo(isWanted: boolean, send: () => Promise<boolean>) {
  if ((await send()) === !isWanted) await send()
}
