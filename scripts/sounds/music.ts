/** Samples per second of the sounds without speech, which this file computes. A sample is a value from -1 to 1. */
export const RATE = 44100
type Sound = Float32Array

const samples = (seconds: number): Sound => new Float32Array(Math.round(seconds * RATE))
/** Frequency of a note, counted in half steps from the A of 440 Hz. */
const pitch = (note: number) => 440 * 2 ** (note / 12)

/**
 * Adds a tone that rises in `attack` seconds and fades away. If the sound ends before the tone, the rest of the tone is
 * added at the start of the sound, as music is repeated.
 */
function ring(into: Sound, at: number, note: number, { loud = 0.2, attack = 0.004, fade = 4, overtone = 0.3 } = {}) {
  const from = Math.round(at * RATE)
  const turn = (2 * Math.PI * pitch(note)) / RATE
  for (let i = 0; i < (RATE * 7) / fade; i++) {
    const time = i / RATE
    const shape = Math.min(1, time / attack) * Math.exp(-fade * time) * loud
    into[(from + i) % into.length]! += shape * (Math.sin(turn * i) + overtone * Math.sin(2 * turn * i))
  }
}

function drum(into: Sound, at: number, loud = 0.5) {
  const from = Math.round(at * RATE)
  for (let i = 0, phase = 0; i < RATE * 0.3; i++) {
    const time = i / RATE
    phase += (2 * Math.PI * (48 + 90 * Math.exp(-time * 30))) / RATE
    into[(from + i) % into.length]! += loud * Math.exp(-time * 14) * Math.sin(phase)
  }
}

/** The sound for each counted repetition of an exercise: two rising notes. */
function score() {
  const sound = samples(0.45)
  ring(sound, 0, 7, { fade: 18 })
  ring(sound, 0.07, 14, { fade: 14, loud: 0.28 })
  return sound
}

interface Song {
  /** Beats a minute. */
  pace: number
  /** Half steps by which the song is raised or, if negative, lowered. */
  key?: number
  /** For each half beat of a bar: which note of the chord the tune plays. */
  steps?: readonly (0 | 1 | 2)[]
  bars?: number
}

/** Music that can be repeated without a gap: four chords, a soft beat and a tune over them. */
function song({ pace, key = 0, steps = [0, 2, 1, 2, 0, 2, 1, 2], bars = 8 }: Song) {
  const beat = 60 / pace
  const sound = samples(beat * 4 * bars)
  const chords = [
    [-12, -8, -5],
    [-17, -12, -8],
    [-15, -12, -8],
    [-19, -15, -10],
  ] as const
  for (let bar = 0; bar < bars; bar++) {
    const chord = chords[Math.floor(bar / 2) % 4]!.map(note => note + key)
    const start = bar * 4 * beat
    for (const note of chord) ring(sound, start, note, { attack: 0.3, fade: 1.1, loud: 0.09, overtone: 0.1 })
    ring(sound, start, chord[0]! - 12, { fade: 2, loud: 0.2 })
    steps.forEach((step, half) => {
      const up = bar % 2 && half > 4 ? 24 : 12
      ring(sound, start + (half * beat) / 2, chord[step]! + up, { fade: 7, loud: half % 2 ? 0.05 : 0.08 })
    })
    for (let count = 0; count < 4; count++) drum(sound, start + count * beat, count % 2 ? 0.18 : 0.34)
  }
  return sound
}

/** The music for runs on the mock server. Its beat fits the runner's steps. */
const SONGS: Record<string, Song> = {
  dawn: { pace: 170, bars: 24 },
  tide: { pace: 170, bars: 24, key: -3, steps: [0, 0, 2, 1, 0, 0, 2, 1] },
  bridge: { pace: 172, bars: 24, key: 2, steps: [2, 1, 0, 1, 2, 1, 0, 2] },
  heron: { pace: 168, bars: 24, key: 4, steps: [0, 1, 2, 2, 1, 0, 1, 2] },
  willow: { pace: 150, bars: 20, key: -5, steps: [0, 2, 0, 1, 0, 2, 0, 2] },
  lake: { pace: 148, bars: 20, key: 1, steps: [1, 0, 2, 0, 1, 0, 2, 1] },
  lamps: { pace: 128, bars: 16, key: -2, steps: [0, 1, 0, 2, 0, 1, 0, 2] },
}

export const MUSIC: Record<string, () => Sound> = {
  'audio/addscore2.mp3': score,
  'audio/bgm/bgm1.mp3': () => song({ pace: 120 }),
  ...Object.fromEntries(
    Object.entries(SONGS).map(([name, notes]) => [`../../server/songs/${name}.mp3`, () => song(notes)]),
  ),
}
