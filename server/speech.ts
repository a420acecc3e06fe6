import espeak from 'espeak-ng'
import { files } from './data/files'

/** The voices of the speech program, by the numbers that the app has for them. */
const VOICES: Record<string, string> = { 0: 'f3', 1: 'm3', 3: 'm7', 4: 'f5' }

const soundPaths = new Map<string, Promise<string>>()

/** Returns the path of a sound file that says the text. */
export function createSpeechFile(text: string, voice = '0') {
  const key = `${voice} ${text}`
  if (soundPaths.size > 200) soundPaths.clear()
  if (!soundPaths.has(key)) soundPaths.set(key, say(text, VOICES[voice] ?? VOICES[0]!))
  return soundPaths.get(key)!
}

async function say(text: string, variant: string) {
  const { FS } = await espeak({
    arguments: ['-v', `cmn-latn-pinyin+${variant}`, '-s', '180', '-w', 'voice.wav', '--', text],
  })
  const kept = await files.store(new File([FS.readFile('voice.wav')], 'voice.wav'))
  if ('fault' in kept) throw new Error(kept.fault)
  return kept.path
}
