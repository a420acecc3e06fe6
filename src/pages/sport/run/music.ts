import { shallowReactive } from 'vue'
import { v1 } from '@/core/api/v1'
import { config } from '@/core/config'
import { inBackground } from '@/core/failures'
import { take, takeList } from '@/core/records'
import { offerToPageAbove, onUnload } from '@/platform/pages'
import { createPlayer, type Player } from '@/platform/sound'

/** The songs that somebody chose to run to. Nothing plays without a list. */
export function useMusic(MusicListId: string | undefined) {
  const state = shallowReactive({ title: '', cover: '', songs: [] as string[], at: 0 })
  let audio: Player | undefined
  /** The song did not play: there was no network, or the browser wants a tap first. It is tried anew. */
  let isBroken = false
  /** It is time for music, but its list has not come yet. */
  let isAwaited = false
  /** The music is meant to be heard. */
  let player = true
  /** Nobody has paused it by hand. */
  let listener = true

  async function getBackgroundMusic() {
    const list = await v1.getMusic({ song_id: MusicListId })
    const { songInfo, data } = take(list, { songInfo: { title: '', image: '' }, data: [] as { path: string }[] })
    state.title = songInfo.title
    state.cover = config.cdnurl + songInfo.image
    state.songs = takeList(data).map(({ path }) => config.cdnurl + path)
    if (isAwaited) goOn()
  }

  function openMusic() {
    audio?.destroy()
    audio = createPlayer({ background: true })
    isBroken = false
    player = true
    audio.on('error', () => (isBroken = true))
    // A song that could not be played is no reason to rush through the others.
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

  /** 0 next song, 1 previous song. After the last one the list begins anew. */
  function getMusicAddress(direction: 0 | 1) {
    if (!audio) return
    state.at = direction ? Math.max(state.at - 1, 0) : (state.at + 1) % state.songs.length
    openMusic()
  }

  /** 0 pauses by hand, 1 plays by hand. */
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
    /** After a prompt: begins, or goes on unless it is meant to be still. */
    goOn,
    /** While a voice speaks. */
    hush: () => audio?.pause(),
    /** With the workout. */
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
