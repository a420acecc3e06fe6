export type PlayerEvent = 'play' | 'pause' | 'stop' | 'ended' | 'error' | 'time'

export interface Player {
  src: string
  loop: boolean
  /** From 0 to 1. */
  volume: number
  readonly paused: boolean
  readonly duration: number
  readonly currentTime: number
  play(): void
  pause(): void
  /** Pauses and goes back to the start. */
  stop(): void
  seek(seconds: number): void
  on(event: PlayerEvent, heard: () => void): void
  destroy(): void
}

/** Music steps back while anything else is heard. */
const music = new Set<() => void>()
const voices = new Set<Player>()

/**
 * An iPhone lets a sound play by itself only if it was loaded in a tap, whatever it plays later: some always wait,
 * and come back when they are no longer needed.
 */
const free: HTMLAudioElement[] = []
document.addEventListener(
  'click',
  () => {
    while (free.length < 4) {
      const sound = new Audio()
      sound.load()
      free.push(sound)
    }
  },
  true,
)

/**
 * Plays one sound at a time. A sound that is missing, broken or blocked counts as played:
 * "ended" follows its "error", so that nobody waits for ever.
 */
export function createPlayer({ background = false } = {}): Player {
  const sound = free.pop() ?? new Audio()
  const heard: [PlayerEvent, () => void][] = []
  const tell = (event: PlayerEvent) => heard.filter(([name]) => name === event).forEach(([, listener]) => listener())
  let volume = 1
  /** It plays as soon as the voice has ended. */
  let isHushed = false

  const balance = () => {
    const isBehind = background && voices.size > 0
    const wanted = isBehind ? volume * 0.3 : volume
    sound.volume = wanted
    // On an iPhone only its keys change the volume: there, music waits meanwhile.
    const mustWait = isBehind && sound.volume > wanted
    if (mustWait && !sound.paused) {
      isHushed = true
      sound.pause()
    } else if (!mustWait && isHushed) player.play()
    return mustWait
  }
  const voice = (speaks: boolean) => {
    if (background) return
    if (speaks) voices.add(player)
    else voices.delete(player)
    for (const step of music) step()
  }
  const fail = () => {
    voice(false)
    tell('error')
    tell('ended')
  }

  sound.onplaying = () => {
    voice(true)
    tell('play')
  }
  sound.onpause = () => {
    voice(false)
    if (!isHushed && !sound.ended && sound.currentTime > 0) tell('pause')
  }
  sound.onended = () => {
    voice(false)
    tell('ended')
  }
  sound.onerror = fail
  sound.ontimeupdate = () => tell('time')
  if (background) music.add(balance)

  const player: Player = {
    get src() {
      return sound.src
    },
    set src(address) {
      sound.src = address
    },
    get loop() {
      return sound.loop
    },
    set loop(loop) {
      sound.loop = loop
    },
    get volume() {
      return volume
    },
    set volume(value) {
      volume = Math.min(1, Math.max(0, value))
      balance()
    },
    get paused() {
      return sound.paused && !isHushed
    },
    get duration() {
      return sound.duration || 0
    },
    get currentTime() {
      return sound.currentTime
    },
    play() {
      isHushed = false
      isHushed = balance()
      if (isHushed) return
      // A missing sound is told by the element itself, and a pause while it loads is no failure.
      sound.play().catch((reason: DOMException) => reason.name === 'NotAllowedError' && fail())
    },
    pause() {
      isHushed = false
      sound.pause()
    },
    stop() {
      isHushed = false
      sound.pause()
      sound.currentTime = 0
      tell('stop')
    },
    seek(seconds) {
      sound.currentTime = seconds
    },
    on(event, listener) {
      heard.push([event, listener])
    },
    destroy() {
      heard.length = 0
      music.delete(balance)
      sound.pause()
      voice(false)
      Object.assign(sound, { onplaying: null, onpause: null, onended: null, onerror: null, ontimeupdate: null })
      sound.removeAttribute('src')
      sound.loop = false
      sound.load()
      free.push(sound)
    },
  }
  return player
}

/** Settles when the sound has ended, at once when it is missing or blocked, and soon when it doesn't arrive. */
export function playOnce(src: string) {
  return new Promise<void>(resolve => {
    const player = createPlayer()
    const end = () => {
      clearTimeout(patience)
      player.destroy()
      resolve()
    }
    const patience = setTimeout(end, 5000)
    player.on('play', () => clearTimeout(patience))
    player.on('ended', end)
    player.src = src
    player.play()
  })
}
