import espeak from 'espeak-ng'
import { files } from './world/files'

/** By the number under which the app knows each voice. */
const VOICES: Record<string, string> = { 0: 'f3', 1: 'm3', 3: 'm7', 4: 'f5' }

const spoken = new Map<string, Promise<string>>()

/** Answers the path of a sound that says the text. */
export function speak(text: string, voice = '0') {
  const key = `${voice} ${text}`
  if (spoken.size > 200) spoken.clear()
  if (!spoken.has(key)) spoken.set(key, say(text, VOICES[voice] ?? VOICES[0]!))
  return spoken.get(key)!
}

async function say(text: string, variant: string) {
  const { FS } = await espeak({
    arguments: ['-v', `cmn-latn-pinyin+${variant}`, '-s', '180', '-w', 'voice.wav', '--', text],
  })
  const kept = await files.keep(new File([FS.readFile('voice.wav')], 'voice.wav'))
  if ('fault' in kept) throw new Error(kept.fault)
  return kept.path
}
