import { soundPool } from '@/platform/sound-pool'

/** Prompts of the camera exercises, loaded ahead so that they play without a delay. */
const PROMPTS: Record<string, string> = {
  'keepWholeBodyInScreen.mp3': 'judge/keep.mp3',
  'READYGO.mp3': 'new/go.mp3',
  'num3.mp3': 'new/num3.mp3',
  'num2.mp3': 'new/num2.mp3',
  'num1.mp3': 'new/num1.mp3',
  'backOff.mp3': 'new/backOff.mp3',
  'forward.mp3': 'judge/forward.mp3',
  'addscore2.mp3': 'addscore2.mp3',
  'countingLetsGetStarted.mp3': 'judge/countingLetsGetStarted.mp3',
  'identifySuccess.mp3': 'new/success.mp3',
}
const MUSIC: Record<string, string> = { 'bgm1.mp3': 'bgm/bgm1.mp3' }

const FOLDER = '/static/audio/'
let isLoaded = false

export async function loadSoundPool() {
  await soundPool.load(Object.values(PROMPTS).map(file => FOLDER + file))
  isLoaded = true
}

export async function startSoundPool(name: string) {
  if (!isLoaded) await loadSoundPool()
  soundPool.play(FOLDER + PROMPTS[name])
}

export function startBgMusic({ musicUrl, looper, volume }: { musicUrl: string; looper: boolean; volume: number }) {
  soundPool.startMusic(FOLDER + MUSIC[musicUrl], { loop: looper, volume })
}

export const stopBgMusic = () => soundPool.stopMusic()
