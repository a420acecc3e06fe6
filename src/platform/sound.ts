import { os } from './system'

export type PlayerEvent = 'play' | 'ended' | 'error'

export interface AudioPlayer {
  src: string
  loop: boolean
  /** From 0 to 1. */
  volume: number
  /** False also for music that only waits until another sound has ended. */
  readonly paused: boolean
  play(): void
  pause(): void
  /** Pauses and goes back to the start. */
  stop(): void
  on(event: PlayerEvent, heard: () => void): void
  destroy(): void
}

/** Music is quieter while any other sound plays: each function adjusts the volume of one player. */
const musicAdjusters = new Set<() => void>()
const playingSounds = new Set<AudioPlayer>()

/**
 * Audio elements that are ready for use. An iPhone only lets an element play by itself if it was loaded during a tap,
 * whatever it plays later. So some are always ready, and come back when they are no longer needed.
 */
const spareElements: HTMLAudioElement[] = []
function prepareElements() {
  while (spareElements.length < 4) {
    const sound = new Audio()
    sound.load()
    spareElements.push(sound)
  }
}
// An iPhone must prepare the elements during the tap. Other browsers may do so some seconds later, so they first open
// the page that was tapped for.
document.addEventListener('click', () => (os() === 'ios' ? prepareElements() : setTimeout(prepareElements, 1000)), true)

/** Makes an element ready for another player. */
function release(sound: HTMLAudioElement) {
  Object.assign(sound, { onplaying: null, onpause: null, onended: null, onerror: null, loop: false })
  sound.removeAttribute('src')
  sound.load()
  spareElements.push(sound)
}

/**
 * Creates a player for one sound at a time. After the "error" of a sound that is missing, broken or blocked, "ended"
 * follows, too, so that nobody waits for its end for ever.
 */
export function createPlayer({ background = false } = {}): AudioPlayer {
  const sound = spareElements.pop() ?? new Audio()
  // On the page that the first tap opens, no element is ready yet. Some browsers, as those inside other apps, only let
  // this one play later if it is loaded within some seconds after the tap.
  sound.load()
  const heard: [PlayerEvent, () => void][] = []
  const tell = (event: PlayerEvent) => heard.filter(([name]) => name === event).forEach(([, listener]) => listener())
  let volume = 1
  /** Whether this music is paused while another sound plays. It goes on as soon as that has ended. */
  let isHushed = false

  /**
   * Sets the volume: that of music is lower while another sound plays. On an iPhone, only its buttons can change the
   * volume. Then returns true, as the music must wait until the other sound has ended.
   */
  function mustWait() {
    const isBehind = background && playingSounds.size > 0
    const wanted = isBehind ? volume * 0.3 : volume
    sound.volume = wanted
    return isBehind && sound.volume > wanted
  }
  function adjust() {
    // `play` looks whether the music must still wait.
    if (isHushed) player.play()
    else if (mustWait() && !sound.paused) {
      isHushed = true
      sound.pause()
    }
  }
  if (background) musicAdjusters.add(adjust)

  function tellMusic(isPlaying: boolean) {
    if (background) return
    if (isPlaying) playingSounds.add(player)
    else playingSounds.delete(player)
    for (const adjustMusic of musicAdjusters) adjustMusic()
  }
  function fail() {
    tellMusic(false)
    tell('error')
    tell('ended')
  }
  sound.onplaying = () => {
    tellMusic(true)
    tell('play')
  }
  sound.onpause = () => tellMusic(false)
  sound.onended = () => {
    tellMusic(false)
    tell('ended')
  }
  sound.onerror = fail

  const player: AudioPlayer = {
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
      adjust()
    },
    get paused() {
      return sound.paused && !isHushed
    },
    play() {
      isHushed = mustWait()
      if (isHushed) return sound.pause()
      // Only a sound that the browser blocks counts as failed here. `onerror` reports missing sounds, and a pause during
      // the loading is no failure.
      sound.play().catch((reason: DOMException) => reason.name === 'NotAllowedError' && fail())
    },
    pause() {
      isHushed = false
      sound.pause()
    },
    stop() {
      player.pause()
      sound.currentTime = 0
    },
    on(event, listener) {
      heard.push([event, listener])
    },
    destroy() {
      heard.length = 0
      musicAdjusters.delete(adjust)
      sound.pause()
      tellMusic(false)
      release(sound)
    },
  }
  return player
}

/**
 * Plays a sound. Resolves when it has ended, at once if it is missing or blocked, and after 5 seconds if it hasn't
 * begun by then.
 */
export function playOnce(src: string) {
  return new Promise<void>(resolve => {
    const player = createPlayer()
    const end = () => {
      clearTimeout(timeout)
      player.destroy()
      resolve()
    }
    const timeout = setTimeout(end, 5000)
    player.on('play', () => clearTimeout(timeout))
    player.on('ended', end)
    player.src = src
    player.play()
  })
}
