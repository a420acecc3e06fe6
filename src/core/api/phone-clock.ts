import { readonly, ref } from 'vue'

/** How far the phone's clock is ahead of the servers' (ms), as not every phone has the right time. */
const clockLead = ref(0)
let comparison: Promise<void> | undefined
const COMPARE_TIMEOUT_MS = 5000

/** Reads the servers' time from the headers of a reply, which have it in whole seconds. */
async function compareClocks() {
  const sent = Date.now()
  const { headers } = await fetch('/', { method: 'HEAD', cache: 'no-store' })
  const heard = Date.now()
  // The `Age` header says how old a cached reply is.
  const told = Date.parse(headers.get('date') ?? '') + Number(headers.get('age')) * 1000
  const difference = (sent + heard) / 2 - told
  // Ignores a small difference between the clocks: on a slow network, it is unknown when exactly the reply was sent.
  clockLead.value = Math.abs(difference) > 5000 + (heard - sent) / 2 ? difference : 0
}

// Compares the clocks once. If that fails, as without a network, the next call tries again.
const compare = () => (comparison ??= compareClocks().catch(() => void (comparison = undefined)))

// Users leave the app to correct their clock, so it is compared again when they return.
document.addEventListener('visibilitychange', () => {
  if (document.hidden || !comparison) return
  comparison = undefined
  void compare()
})

/** How far (ms) the phone's clock is ahead of the servers': 0 until they have been compared. */
export function usePhoneClockLeadMs() {
  void compare()
  return readonly(clockLead)
}

/** Returns how far (ms) the phone's clock is ahead of the servers'. Waits for the comparison, but only for a moment. */
export async function fetchPhoneClockLeadMs() {
  await Promise.race([compare(), new Promise(resolve => setTimeout(resolve, COMPARE_TIMEOUT_MS))])
  return clockLead.value
}
