import type { User } from '@/core/session'

/** Who speaks during a workout; the number is the speech server's. */
export const VOICES = [
  { readerID: 0, name: '经典女声' },
  { readerID: 1, name: '经典男声' },
  { readerID: 3, name: '度逍遥' },
  { readerID: 4, name: '度丫丫' },
]

/** Until somebody chooses. */
export const FIRST_READER: User['reader'] = { readerID: 1, switch: true }
