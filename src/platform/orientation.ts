/** Keeps the screen upright, or lets it turn. Returns whether that worked: most browsers don't allow it. */
export async function keepUpright(on = true) {
  try {
    if (on) await screen.orientation.lock('portrait-primary')
    else screen.orientation.unlock()
    return true
  } catch {
    return false
  }
}
