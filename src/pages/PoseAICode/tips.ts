import { createTimers } from './timers'

const DISTANCE_TIPS = {
  close: { tip: '请后退一点', voice: 'new/backOff.mp3' },
  far: { tip: '请前进一点', voice: 'judge/forward.mp3' },
}

/** Counts frames of one kind, so that something happens only after `limit` of them. */
export function countFrames(limit: number) {
  let frames = 0
  return {
    /** Adds a frame. Returns whether the limit was reached; it then begins again. */
    add() {
      frames = (frames + 1) % limit
      return frames === 0
    },
    reset: () => void (frames = 0),
  }
}

/** Tells users who stand in the wrong place or move wrongly what to do, on the screen and by voice. */
export function createTips(screen: { tipBottom: string }, say: (file: string) => void) {
  const timers = createTimers()
  const framesAway = { close: countFrames(50), far: countFrames(20) }
  const framesWrong = countFrames(80)

  function show(text: string, ms: number, voice?: string) {
    timers.clear()
    screen.tipBottom = text
    timers.after(ms, () => {
      screen.tipBottom = ''
      if (voice) say(voice)
    })
  }

  return {
    show,
    close: timers.clear,

    /** Asks a user who has stood too near or too far for a while to move. Returns whether the user was asked now. */
    askToMove(where: 'close' | 'far' | undefined) {
      if (!where || !framesAway[where].add()) return false
      show(DISTANCE_TIPS[where].tip, 3000)
      say(DISTANCE_TIPS[where].voice)
      return true
    },
    /** A movement that counts shows that the user isn't too near. */
    noticeCount: framesAway.close.reset,
    noticeHeld() {
      framesWrong.reset()
      screen.tipBottom = ''
    },
    noticeError() {
      if (framesWrong.add()) show('动作不标准', 1000, 'new/bbb.mp3')
    },
  }
}
