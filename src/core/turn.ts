/**
 * Some toggles only turn over, and answer the new state. Where that isn't the wanted one, the servers had another
 * in mind than the page, and are asked once more.
 */
export async function toggleTo(isWanted: boolean, send: () => Promise<boolean>) {
  if ((await send()) === !isWanted) await send()
}
