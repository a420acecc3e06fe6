import type { User } from '@/core/session/session'

/** Voices for announcements during a workout. `readerID` is the speech server's number. */
export const VOICES = [
  { readerID: 0, name: '经典女声' },
  { readerID: 1, name: '经典男声' },
  { readerID: 3, name: '度逍遥' },
  { readerID: 4, name: '度丫丫' },
]

/** The voice until the user chooses another. */
export const DEFAULT_VOICE: User['reader'] = { readerID: 1, switch: true }
