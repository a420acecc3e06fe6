import { toast } from '@/platform/dialogs'
import { playOnce } from '@/platform/sound'
import { vibrate } from '@/platform/system'
import { shopUser } from './user'

/** Announces a new message by a notice, a sound and a vibration, unless the user has turned these off. */
export function announce(name: string) {
  const { pushs, voice, shock } = shopUser.value
  if (pushs) toast(`${name}发来一条消息`)
  if (voice) void playOnce('/static/audio/addscore2.mp3')
  if (shock) vibrate()
}
