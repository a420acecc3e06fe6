import { createPlayer, type AudioPlayer } from './sound'

let context: AudioContext | undefined
const sounds = new Map<string, AudioBuffer>()
let musicPlayer: AudioPlayer | undefined

// Browsers let no sound play before this is called. On an iPhone, it only works during a tap.
document.addEventListener('click', () => void context?.resume(), true)

/** Plays short sounds without any delay, as they are kept in memory. Also plays background music. */
export const soundPool = {
  /** Loads sounds. One that is missing stays silent, and the others play nevertheless. */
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
    musicPlayer ??= createPlayer({ background: true })
    Object.assign(musicPlayer, { src: address, loop, volume })
    musicPlayer.play()
  },
  stopMusic: () => musicPlayer?.stop(),
}
