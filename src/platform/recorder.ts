import { openStream, recordStream } from './camera'

/**
 * Records from the microphone until the returned function is called. If the user hasn't allowed the microphone by then,
 * nothing is recorded. `stopped` is called once, with the path of the recording, or without one if there is none.
 */
export function recordAudio(heard: { started?(): void; stopped(path?: string): void }) {
  let end: () => void
  let ended = false
  const stopRequest = new Promise<void>(resolve => (end = resolve))

  const run = async () => {
    const stream = await openStream({ audio: true }).catch(() => undefined)
    if (!stream) return undefined
    try {
      if (ended) return undefined
      const stop = recordStream(stream, 'voice')
      heard.started?.()
      await stopRequest
      return await stop()
    } finally {
      for (const track of stream.getTracks()) track.stop()
    }
  }
  void run()
    .catch(() => undefined)
    .then(heard.stopped)

  return () => {
    ended = true
    end()
  }
}

/** Asks for the microphone ahead of time, so that the first words are not lost. */
export async function askForMicrophone() {
  const stream = await openStream({ audio: true }).catch(() => undefined)
  for (const track of stream?.getTracks() ?? []) track.stop()
}
