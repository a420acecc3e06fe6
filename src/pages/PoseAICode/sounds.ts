import { loadSoundPool, startBgMusic, startSoundPool, stopBgMusic } from '@/core/training/exercise-sounds'
import { createPlayer } from '@/platform/sound'

/** Sounds of a session. A new voice cuts off the last one; the sound of a count and the music don't interrupt it. */
export function createSounds() {
  const voice = createPlayer()
  void loadSoundPool()
  return {
    say(file: string) {
      voice.src = `/static/audio/${file}`
      voice.play()
    },
    score: () => void startSoundPool('addscore2.mp3'),
    music(on: boolean) {
      if (on) startBgMusic({ musicUrl: 'bgm1.mp3', looper: true, volume: 0.3 })
      else stopBgMusic()
    },
    /** Ends the sounds. If the session is over, the user still hears its last words, "训练结束", on the result's page. */
    close(isOver: boolean) {
      setTimeout(voice.destroy, isOver ? 1500 : 0)
    },
  }
}
