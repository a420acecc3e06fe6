import { toast } from '@/platform/dialogs'
import { readFile, removeFile } from '@/platform/files'
import { record } from '@/platform/recorder'

interface Talk {
  /** Whether what was spoken is wanted, once it is recorded. */
  isWanted(): boolean
  /** As an address that holds the sound. */
  spoken(sound: string): void
  /** Nothing can be recorded. */
  refused(): void
}

/** Records for a chat that has no microphone of its own. Answers how to begin and how to end. */
export function useVoice({ isWanted, spoken, refused }: Talk) {
  let stop = () => {}

  async function handOver(path: string) {
    try {
      const sound = isWanted() ? await readFile(path) : undefined
      if (sound) spoken(await addressOf(sound))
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
      const end = record({
        // Without a sound: the phone gives no microphone, or the finger was lifted before it did.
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

const addressOf = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error ?? new Error('unreadable'))
    reader.readAsDataURL(file)
  })
