import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { parseList } from '@/core/api/records'
import { session } from '@/core/session/session'
import { onUnload } from '@/platform/pages'
import { createPlayer, playOnce } from '@/platform/sound'
import { DEFAULT_VOICE } from '../voices'
import type { useMusic } from './music'
import type { Run } from './run'

const PROMPTS = {
  care: 'repetitive.wav',
  weakSignal: 'signalWeak.wav',
  paused: 'movementSuspended.wav',
  goesOn: 'sportsContinue.wav',
}
export type Prompt = keyof typeof PROMPTS

interface Sight {
  /** 1: the sight is to be announced. */
  type: number
  file_name: string
  filename: string
}
const SPOTS_MS = 900_000

const reader = () => session.vuex_user.reader ?? DEFAULT_VOICE

/** Announcements during a workout. The music pauses while a voice speaks. */
export function useAnnouncements(run: Run, music: ReturnType<typeof useMusic>) {
  const speaker = createPlayer()
  speaker.on('ended', () => !run.paused && music.goOn())
  let poll: ReturnType<typeof setInterval> | undefined
  let isClosed = false

  async function talkspeak(prompt: Prompt) {
    await playOnce(`/static/sport/video/${PROMPTS[prompt]}`)
    if (!run.paused && !isClosed) music.goOn()
  }

  function promptPlay(address: string) {
    if (isClosed) return
    music.hush()
    speaker.src = address
    speaker.play()
  }

  const TextToVoice = (title: string) =>
    inBackground(async () => {
      const { filename } = await v1.createVoice<{ filename: string }>({ title, per: reader().readerID, spd: 5 })
      promptPlay(filename)
    })

  async function tellSpot() {
    const here = run.track.at(-1)
    if (!here) return
    const location = `${here.longitude},${here.latitude}`
    const [spot] = parseList(await v1.getScenicSpot<Sight[]>({ location, per: reader().readerID }), { type: 0 })
    if (spot?.type !== 1 || run.spots.includes(spot.file_name)) return
    run.spots.push(spot.file_name)
    promptPlay(spot.filename)
  }

  function stopPoll() {
    clearInterval(poll)
    poll = undefined
  }

  onUnload(() => {
    isClosed = true
    stopPoll()
    speaker.destroy()
  })

  return {
    talkspeak,
    TextToVoice,
    /** Starts to announce sights on the way, unless the user has turned the voice off. */
    getVoiceSeting() {
      stopPoll()
      if (reader().switch) poll = setInterval(() => inBackground(tellSpot), SPOTS_MS)
    },
  }
}
