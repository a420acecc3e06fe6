import { shallowReactive } from 'vue'
import { v1 } from '@/core/api/v1'
import { config } from '@/core/config'
import { inBackground } from '@/core/api/failures'
import { parseList, parseRecord } from '@/core/api/records'
import { offerToPageAbove, onUnload } from '@/platform/pages'
import { createPlayer, type AudioPlayer } from '@/platform/sound'

/** Plays the list of songs that the user has chosen for a run. Without a list, there is no music. */
export function useMusic(MusicListId: string | undefined) {
  const state = shallowReactive({ title: '', cover: '', songs: [] as string[], at: 0 })
  let audio: AudioPlayer | undefined
  /** The song couldn't be played: the phone was offline, or the browser wants a tap first. `play` loads it again. */
  let isBroken = false
  /** Music should play, but its list isn't loaded yet. */
  let isAwaited = false
  /** Whether music should play: not while it or the workout is paused. */
  let player = true
  /** False if the user has paused the music by hand: it then stays off after a pause of the workout. */
  let listener = true

  async function getBackgroundMusic() {
    const list = await v1.getMusic({ song_id: MusicListId })
    const { songInfo, data } = parseRecord(list, { songInfo: { title: '', image: '' }, data: [] as { path: string }[] })
    state.title = songInfo.title
    state.cover = config.cdnurl + songInfo.image
    state.songs = parseList(data).map(({ path }) => config.cdnurl + path)
    if (isAwaited) goOn()
  }

  function openMusic() {
    audio?.destroy()
    audio = createPlayer({ background: true })
    isBroken = false
    player = true
    audio.on('error', () => (isBroken = true))
    // Don't play the next song after an error: offline, all songs would be skipped at once.
    audio.on('ended', () => !isBroken && getMusicAddress(0))
    audio.src = state.songs[state.at]
    audio.play()
  }

  const play = () => (audio && !isBroken ? audio.play() : openMusic())

  function goOn() {
    if (!player) return
    isAwaited = !state.songs.length
    if (!isAwaited) play()
  }

  /** Plays the next song (0) or the previous one (1). After the last song, the list begins anew. */
  function getMusicAddress(direction: 0 | 1) {
    if (!audio) return
    state.at = direction ? Math.max(state.at - 1, 0) : (state.at + 1) % state.songs.length
    openMusic()
  }

  /** Called when the user pauses the music (0) or continues it (1). */
  function musicPause(mode: 0 | 1) {
    if (!audio) return
    player = listener = mode === 1
    if (player) play()
    else audio.pause()
  }

  offerToPageAbove({ getMusicAddress, musicPause })
  onUnload(() => {
    isAwaited = false
    audio?.destroy()
  })
  if (MusicListId) void inBackground(getBackgroundMusic)

  return {
    state,
    isPlaying: () => !isBroken && audio?.paused === false,
    /** Called after an announcement: starts or continues the music, unless it is paused. */
    goOn,
    /** Pauses the music while a voice speaks. */
    hush: () => audio?.pause(),
    /** Pauses the music together with the workout. */
    pause() {
      audio?.pause()
      player = false
    },
    resume() {
      if (!listener) return
      player = true
      audio?.play()
    },
    stop: () => audio?.stop(),
  }
}
