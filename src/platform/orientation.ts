/** Keeps the screen upright, or lets it turn. Answers whether it is so now: most browsers leave that to the phone. */
export async function keepUpright(on = true) {
  try {
    if (on) await screen.orientation.lock('portrait-primary')
    else screen.orientation.unlock()
    return true
  } catch {
    return false
  }
}
