import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { v1 } from '@/core/api/v1'
import { updateUser } from '@/core/session/session'
import type { PlayerEvent } from '@/platform/sound'
import { useMusic } from './music'
import { newRun } from './run'
import { useAnnouncements } from './announcements'

/** A player that obeys at once. Its sounds end only when the test calls `end`. */
class FakePlayer {
  src = ''
  isPlaying = false
  heard: [PlayerEvent, () => void][] = []
  on = (event: PlayerEvent, listener: () => void) => this.heard.push([event, listener])
  tell = (event: PlayerEvent) => this.heard.forEach(([name, listener]) => name === event && listener())
  play = () => {
    this.isPlaying = true
    this.tell('play')
  }
  pause = () => (this.isPlaying = false)
  stop = this.pause
  destroy = () => {
    this.pause()
    this.heard = []
  }
  end = () => {
    this.isPlaying = false
    this.tell('ended')
  }
}

const { players, offers } = vi.hoisted(() => ({
  players: [] as FakePlayer[],
  offers: {} as Record<'getMusicAddress' | 'musicPause', (value: 0 | 1) => void>,
}))
vi.mock('@/platform/pages', () => ({
  onUnload: vi.fn(),
  offerToPageAbove: (methods: object) => Object.assign(offers, methods),
}))
vi.mock('@/platform/sound', () => ({
  createPlayer: () => players[players.push(new FakePlayer()) - 1],
  playOnce: () => Promise.resolve(),
}))
vi.mock('@/core/api/v1', () => ({ v1: { getMusic: vi.fn(), createVoice: vi.fn(), getScenicSpot: vi.fn() } }))

async function start(MusicListId?: string, listAfter = 0) {
  players.length = 0
  const songs = { songInfo: { title: '晨跑', image: '/a.png' }, data: [{ path: '/1.mp3' }, { path: '/2.mp3' }] }
  vi.mocked(v1.getMusic).mockImplementation(() => new Promise(resolve => setTimeout(() => resolve(songs), listAfter)))
  vi.mocked(v1.createVoice).mockResolvedValue({ filename: '/voice.wav' })
  const run = newRun()
  const music = useMusic(MusicListId)
  const voice = useAnnouncements(run, music)
  await vi.advanceTimersByTimeAsync(0)
  const song = () => players.at(-1)!
  return { run, music, voice, speaker: players[0], song }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('resumes the music after an announcement unless the user has paused the music', async () => {
  const { voice, music, speaker, song } = await start('1')
  await voice.talkspeak('care')
  expect(song()).toMatchObject({ src: '/1.mp3', isPlaying: true })

  await voice.TextToVoice('一公里')
  expect([speaker.src, speaker.isPlaying, song().isPlaying]).toEqual(['/voice.wav', true, false])
  speaker.end()
  expect(song().isPlaying).toBe(true)

  music.pause()
  music.resume()
  expect(song().isPlaying).toBe(true)

  offers.musicPause(0)
  await voice.TextToVoice('两公里')
  speaker.end()
  music.pause()
  music.resume()
  await voice.talkspeak('goesOn')
  expect(song().isPlaying).toBe(false)
  offers.musicPause(1)
  expect(song().isPlaying).toBe(true)
})

test('plays the songs in a loop', async () => {
  const { voice, song } = await start('1')
  offers.getMusicAddress(0)
  await voice.talkspeak('care')
  expect(song().src).toBe('/1.mp3')
  song().end()
  expect(song().src).toBe('/2.mp3')
  offers.getMusicAddress(1)
  expect(song().src).toBe('/1.mp3')
  song().end()
  song().end()
  expect(song().src).toBe('/1.mp3')

  const count = players.length
  song().tell('error')
  song().end()
  expect(players).toHaveLength(count)
  await voice.talkspeak('weakSignal')
  expect(song()).toMatchObject({ src: '/1.mp3', isPlaying: true })
  expect(players).toHaveLength(count + 1)
})

test('starts the music once the list of songs has loaded, unless the workout is paused', async () => {
  const { voice, song } = await start('1', 9000)
  await voice.talkspeak('care')
  await vi.advanceTimersByTimeAsync(9000)
  expect(song()).toMatchObject({ src: '/1.mp3', isPlaying: true })

  const resting = await start('1', 9000)
  await resting.voice.talkspeak('care')
  resting.music.pause()
  await vi.advanceTimersByTimeAsync(9000)
  expect(players).toHaveLength(1)
})

test('plays no music without a list of songs, or while the workout is paused', async () => {
  const silent = await start()
  await silent.voice.talkspeak('care')
  expect(players).toHaveLength(1)

  const paused = await start('1')
  paused.run.paused = true
  await paused.voice.talkspeak('paused')
  expect(players).toHaveLength(1)
})

test('announces each tourist sight along a run only once', async () => {
  const { run, voice, speaker } = await start()
  vi.mocked(v1.getScenicSpot).mockResolvedValue([{ type: 1, file_name: '望潮桥', filename: '/bridge.wav' }])
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)
  voice.getVoiceSeting()
  await pass(16)
  expect(v1.getScenicSpot).not.toHaveBeenCalled()

  run.track.push({ latitude: 31.2, longitude: 122.9 })
  await pass(15)
  expect(v1.getScenicSpot).toHaveBeenLastCalledWith({ location: '122.9,31.2', per: 1 })
  expect(speaker).toMatchObject({ src: '/bridge.wav', isPlaying: true })
  speaker.end()
  await pass(15)
  expect(speaker.isPlaying).toBe(false)

  const calls = vi.mocked(v1.getScenicSpot).mock.calls.length
  updateUser({ reader: { readerID: 3, switch: false } })
  voice.getVoiceSeting()
  await pass(60)
  expect(v1.getScenicSpot).toHaveBeenCalledTimes(calls)
})
