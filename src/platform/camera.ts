import { createCanvas } from './canvas'
import { keepFile } from './files'

export type Facing = 'front' | 'back'

export class CameraFailure extends Error {
  /** Taken: by another app. Insecure: browsers give a camera only to pages that came by https. */
  constructor(readonly reason: 'refused' | 'missing' | 'taken' | 'insecure') {
    super(`No camera: ${reason}`)
  }
}

export interface Camera {
  /** Answers the path of the photo, as it stands before the camera: never mirrored. */
  photo(): Promise<string>
  /** Starts filming. Answers how to stop, which answers the path of the film. */
  film(): () => Promise<string>
  /** Whether the phone still gives it to this app. */
  isOurs(): boolean
  close(): void
}

/** Shows in a video element what a camera sees. One that opens after its view has gone closes at once. */
export async function openCamera(
  view: HTMLVideoElement,
  { facing = 'back', sound = false, height = 1080 }: { facing?: Facing; sound?: boolean; height?: number } = {},
): Promise<Camera> {
  const stream = await openStream({
    audio: sound,
    video: {
      facingMode: facing === 'front' ? 'user' : 'environment',
      width: { ideal: (height / 9) * 16 },
      height: { ideal: height },
    },
  })
  // Without these two, an iPhone shows the picture in a player of its own, or not at all.
  Object.assign(view, { srcObject: stream, playsInline: true, muted: true })
  const close = () => {
    for (const track of stream.getTracks()) track.stop()
    view.srcObject = null
  }
  if (view.isConnected) await view.play().catch(() => {})
  if (!view.isConnected) close()
  return {
    async photo() {
      const canvas = createCanvas(view.videoWidth, view.videoHeight)
      canvas.pen.drawImage(view, 0, 0)
      return keepFile(await canvas.toFile('image/jpeg', 0.9), 'photo.jpg')
    },
    film: () => recordStream(stream, 'film'),
    isOurs: () => stream.getVideoTracks().every(({ readyState, muted }) => readyState === 'live' && !muted),
    close,
  }
}

const REASONS: Record<string, CameraFailure['reason']> = { NotAllowedError: 'refused', NotReadableError: 'taken' }

export async function openStream(wanted: MediaStreamConstraints) {
  if (!isSecureContext) throw new CameraFailure('insecure')
  try {
    return await navigator.mediaDevices.getUserMedia(wanted)
  } catch (reason) {
    const name = reason instanceof DOMException ? reason.name : ''
    throw new CameraFailure(REASONS[name] ?? 'missing')
  }
}

/** Records until the answer is called, which answers the path of the recording. */
export function recordStream(stream: MediaStream, name: string) {
  const kind = stream.getVideoTracks().length ? 'video' : 'audio'
  // Every phone plays mp4; webm is what remains for browsers that can't write it.
  const mimeType = [`${kind}/mp4`, `${kind}/webm`].find(type => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, { mimeType })
  const parts: Blob[] = []
  recorder.ondataavailable = ({ data }) => parts.push(data)
  const stopped = new Promise(resolve => (recorder.onstop = resolve))
  recorder.start(1000)

  return async () => {
    if (recorder.state !== 'inactive') recorder.stop()
    await stopped
    const type = recorder.mimeType.split(';')[0]
    return keepFile(new Blob(parts, { type }), `${name}.${type.split('/')[1]}`)
  }
}
