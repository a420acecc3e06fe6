import { createCanvas } from './canvas'
import { storeFile } from './files'

export type Facing = 'front' | 'back'

export class CameraFailure extends Error {
  /**
   * `taken`: another app is using the camera. `insecure`: the page wasn't loaded by https, so the browser refuses the
   * camera.
   */
  constructor(readonly reason: 'refused' | 'missing' | 'taken' | 'insecure') {
    super(`No camera: ${reason}`)
  }
}

export interface Camera {
  /** Takes a photo, which is never mirrored, and returns its path. */
  photo(): Promise<string>
  /** Starts to record a video. Returns the function that ends it, which returns the path of the video. */
  record(): () => Promise<string>
  /** Whether this app still has the camera: another app may have taken it. */
  isOurs(): boolean
  close(): void
}

/**
 * Opens a camera and shows its picture in a video element. If the element is removed before the camera is open, the
 * camera is closed at once.
 */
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
  // Without `playsInline` and `muted`, an iPhone shows the picture in a player of its own, or not at all.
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
      return storeFile(await canvas.toFile('image/jpeg', 0.9), 'photo.jpg')
    },
    record: () => recordStream(stream, 'film'),
    isOurs: () => stream.getVideoTracks().every(({ readyState, muted }) => readyState === 'live' && !muted),
    close,
  }
}

const REASON_BY_ERROR: Record<string, CameraFailure['reason']> = {
  NotAllowedError: 'refused',
  NotReadableError: 'taken',
}

export async function openStream(wanted: MediaStreamConstraints) {
  if (!isSecureContext) throw new CameraFailure('insecure')
  try {
    return await navigator.mediaDevices.getUserMedia(wanted)
  } catch (reason) {
    const name = reason instanceof DOMException ? reason.name : ''
    throw new CameraFailure(REASON_BY_ERROR[name] ?? 'missing')
  }
}

/** Starts recording. Returns the function that ends it, which returns the path of the recording. */
export function recordStream(stream: MediaStream, name: string) {
  const kind = stream.getVideoTracks().length ? 'video' : 'audio'
  // Every phone plays mp4. Browsers that can't record mp4 record webm.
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
    return storeFile(new Blob(parts, { type }), `${name}.${type.split('/')[1]}`)
  }
}
