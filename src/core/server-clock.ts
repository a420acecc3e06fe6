import { readonly, ref } from 'vue'

/** By how much the phone's clock is ahead of the servers', in ms: some people set theirs so, others never. */
const ahead = ref(0)
let compared: Promise<void> | undefined
const PATIENCE = 5000

/** Every web server says what time it is, in whole seconds. */
async function compareClocks() {
  const sent = Date.now()
  const { headers } = await fetch('/', { method: 'HEAD', cache: 'no-store' })
  const heard = Date.now()
  // An answer that was kept on the way also says for how long.
  const told = Date.parse(headers.get('date') ?? '') + Number(headers.get('age')) * 1000
  const difference = (sent + heard) / 2 - told
  // Nobody knows when on a slow way it was said.
  ahead.value = Math.abs(difference) > 5000 + (heard - sent) / 2 ? difference : 0
}

// Without a network it is asked again.
const compare = () => (compared ??= compareClocks().catch(() => void (compared = undefined)))

// Whoever puts their clock right leaves the app for it.
document.addEventListener('visibilitychange', () => {
  if (document.hidden || !compared) return
  compared = undefined
  void compare()
})

/** How far (ms) the phone's clock is ahead of the servers': 0 until they have been compared. */
export function useClockLead() {
  void compare()
  return readonly(ahead)
}

/** The same for what is sent now, which waits a moment for it. */
export async function askClockLead() {
  await Promise.race([compare(), new Promise(resolve => setTimeout(resolve, PATIENCE))])
  return ahead.value
}
