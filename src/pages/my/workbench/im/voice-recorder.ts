import { toast } from '@/platform/dialogs'
import { readFile, removeFile } from '@/platform/files'
import { recordAudio } from '@/platform/recorder'

interface VoiceHandlers {
  /** Whether to send the recording. Called when it is complete. */
  isWanted(): boolean
  /** Receives the recording, as a data URL. */
  spoken(sound: string): void
  /** Called if nothing can be recorded. */
  refused(): void
}

/**
 * Records voice messages for the chat's web page, which has no microphone of its own. Returns functions to start and
 * stop.
 */
export function useVoiceRecorder({ isWanted, spoken, refused }: VoiceHandlers) {
  let stop = () => {}

  async function handOver(path: string) {
    try {
      const sound = isWanted() ? await readFile(path) : undefined
      if (sound) spoken(await toDataUrl(sound))
    } catch (error) {
      toast(`读写出现异常: ${error instanceof Error ? error.message : String(error)}`)
    } finally {
      void removeFile(path)
    }
  }

  return {
    start() {
      stop()
      let isOver = false
      const end = recordAudio({
        // Without a path, nothing was recorded: the phone denied the microphone, or the user lifted the finger too
        // early.
        stopped: path => (path ? void handOver(path) : isOver || refused()),
      })
      stop = () => {
        isOver = true
        end()
      }
    },
    stop: () => stop(),
  }
}

const toDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(file)
  })
