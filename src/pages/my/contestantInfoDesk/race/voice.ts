import { v1 } from '@/core/api/v1'
import { inBackground } from '@/core/api/failures'
import { session } from '@/core/session/session'
import { onUnload } from '@/platform/pages'
import { createPlayer } from '@/platform/sound'
import { DEFAULT_VOICE } from '../../../sport/voices'

/** The voice that the user has chosen, and in `switch` whether texts are read aloud at all. */
export const chosenVoice = () => session.vuex_user.reader ?? DEFAULT_VOICE

/** Has the servers read a text aloud. Returns the address of the sound file, or undefined if that fails. */
export const createVoice = (title: string) =>
  inBackground(async () => {
    const { filename } = await v1.createVoice<{ filename: string }>({ title, per: chosenVoice().readerID, spd: 5 })
    return filename
  })

/** Plays one voice at a time, until the calling page closes. */
export function useSpeaker() {
  const player = createPlayer()
  let isClosed = false
  onUnload(() => {
    isClosed = true
    player.destroy()
  })
  return function promptPlay(address: string) {
    if (isClosed) return
    player.src = address
    player.play()
  }
}
