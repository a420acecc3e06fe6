import { createPlayer, type Player } from './sound'

let context: AudioContext | undefined
const sounds = new Map<string, AudioBuffer>()
let track: Player | undefined

// It sleeps until it is woken, on an iPhone in a tap.
document.addEventListener('click', () => void context?.resume(), true)

/** Short sounds that must be heard the moment something happens, kept ready in memory, over a track of music. */
export const soundPool = {
  /** One that is missing stays silent; the others play. */
  async load(addresses: string[]) {
    context ??= new AudioContext()
    const { decodeAudioData } = context
    await Promise.allSettled(
      addresses
        .filter(address => !sounds.has(address))
        .map(async address => {
          const file = await fetch(address)
          sounds.set(address, await decodeAudioData.call(context, await file.arrayBuffer()))
        }),
    )
  },
  play(address: string) {
    const sound = sounds.get(address)
    if (!context || !sound) return
    const source = new AudioBufferSourceNode(context, { buffer: sound })
    source.connect(context.destination)
    source.start()
  },
  startMusic(address: string, { loop = false, volume = 1 } = {}) {
    track ??= createPlayer({ background: true })
    Object.assign(track, { src: address, loop, volume })
    track.play()
  },
  stopMusic: () => track?.stop(),
}
