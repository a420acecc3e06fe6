/**
 * Makes the app's sounds anew, from their words and notes: npx tsx scripts/make-sounds.ts [part of a path]
 * Needs ffmpeg, and Python with `pip install kokoro 'misaki[zh]'`, which downloads the voice when it first speaks. The
 * files are committed; a recording by a person may take the place of any of them.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { MUSIC, RATE } from './sounds/music'
import { WORDS } from './sounds/words'

const FOLDER = fileURLToPath(new URL('../public/static/', import.meta.url))
const VOICE = ['--voice', 'zm_yunxi', '--speed', '0.9']

/**
 * Removes the silence around the words and the low notes that a phone's speaker can't play, and makes all files equally
 * loud.
 */
const CLEANING_FILTERS = [
  'silenceremove=start_periods=1:start_threshold=-45dB',
  'areverse,silenceremove=start_periods=1:start_threshold=-45dB,areverse',
  'highpass=f=140,acompressor=threshold=-20dB:ratio=3',
  'speechnorm=expansion=20:raise=0.03:peak=0.9',
  'apad=pad_dur=0.08',
].join(',')

const FORMATS: Record<string, string[]> = {
  mp3: ['-codec:a', 'libmp3lame', '-b:a', '40k', '-ar', '24000'],
  wav: ['-codec:a', 'pcm_mulaw', '-ar', '16000'],
}

function encode(path: string, input: Buffer, options: string[], from: string[] = []) {
  const file = FOLDER + path
  mkdirSync(dirname(file), { recursive: true })
  const format = FORMATS[path.split('.').at(-1)!]!
  execFileSync('ffmpeg', ['-v', 'error', '-y', ...from, '-i', '-', '-ac', '1', ...format, ...options, file], { input })
  console.log(path)
}

/** Returns the text spoken as a coach would call it out: without an exclamation mark, single words are hard to tell. */
function speak(text: string) {
  const file = join(tmpdir(), 'speech.wav')
  execFileSync('python3', ['-m', 'kokoro', ...VOICE, '--text', `${text}！`, '--output-file', file])
  return readFileSync(file)
}

const wanted = process.argv[2] ?? ''
for (const [folder, files] of Object.entries(WORDS))
  for (const [name, text] of Object.entries(files)) {
    const path = `${folder}/${name}`
    if (path.includes(wanted)) encode(path, speak(text), ['-af', CLEANING_FILTERS])
  }
for (const [path, compose] of Object.entries(MUSIC))
  if (path.includes(wanted)) {
    const sound = Buffer.from(compose().buffer)
    const loop = ['-b:a', '64k', '-ar', '44100']
    encode(path, sound, loop, ['-f', 'f32le', '-ar', String(RATE), '-ac', '1'])
  }
