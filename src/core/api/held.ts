import { HttpFailure } from '@/platform/http'

/** A call that is held back: the name of the endpoint, and the fields. */
interface HeldCall {
  name: string
  fields: object
}

let holdCall: ((sent: HeldCall) => Promise<void>) | undefined

/**
 * Runs before each call to the servers. If `holdBack` holds the call back, waits until it may be sent. Returns a copy
 * of the fields, as the caller may change them meanwhile.
 */
export async function waitIfHeld<Fields extends object>(name: string, fields: Fields): Promise<Fields> {
  if (!holdCall) return { ...fields }
  const written = JSON.parse(JSON.stringify(fields)) as Fields
  await holdCall({ name, fields: written })
  return written
}

/**
 * Runs a function, and holds back its calls to the servers until `send` or `drop` is called. So they can first be
 * compared with earlier calls. Only calls that `run` makes at once are held back, not those after an `await`.
 */
export function holdBack<Made>(run: () => Promise<Made>) {
  const sent: HeldCall[] = []
  let send = () => {}
  let drop = () => {}
  const decision = new Promise<void>((resolve, reject) => {
    send = resolve
    drop = () => reject(new HttpFailure('request:fail abort'))
  })
  holdCall = call => (sent.push(call), decision)
  try {
    const made = run()
    // Maybe no code awaits a dropped call. Its failure must not be reported as an unhandled error.
    for (const promise of [decision, made]) promise.catch(() => {})
    return { sent, made, send, drop }
  } finally {
    holdCall = undefined
  }
}
