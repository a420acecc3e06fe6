import { toast } from '@/platform/dialogs'
import { playOnce } from '@/platform/sound'
import { vibrate } from '@/platform/system'
import { shopUser } from './user'

/** Says that somebody has written, in the ways that the user has left on. */
export function announce(name: string) {
  const { pushs, voice, shock } = shopUser.value
  if (pushs) toast(`${name}发来一条消息`)
  if (voice) void playOnce('/static/audio/addscore2.mp3')
  if (shock) vibrate()
}
