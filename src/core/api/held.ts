import { HttpFailure } from '@/platform/http'

/** What somebody is about to send. */
interface Sent {
  name: string
  fields: object
}

let holder: ((sent: Sent) => Promise<void>) | undefined

/** Everything that goes to the servers passes here: it may have to wait, and goes as it was when it came. */
export async function waitIfHeld<Fields extends object>(name: string, fields: Fields): Promise<Fields> {
  if (!holder) return { ...fields }
  const written = JSON.parse(JSON.stringify(fields)) as Fields
  await holder({ name, fields: written })
  return written
}

/**
 * Runs what sends something and holds that back, so that it can be compared before it goes or doesn't. It must be sent at
 * once: what `run` waits for first, it waits for before this.
 */
export function holdBack<Made>(run: () => Promise<Made>) {
  const sent: Sent[] = []
  let send = () => {}
  let drop = () => {}
  const decision = new Promise<void>((resolve, reject) => {
    send = resolve
    drop = () => reject(new HttpFailure('request:fail abort'))
  })
  holder = call => (sent.push(call), decision)
  try {
    const made = run()
    // Nobody waits for what was dropped.
    for (const promise of [decision, made]) promise.catch(() => {})
    return { sent, made, send, drop }
  } finally {
    holder = undefined
  }
}
