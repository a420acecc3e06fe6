import { CameraFailure, openCamera, type Camera } from './camera'
import type { Blindness, Finding } from './pose-worker'

export interface Landmark {
  x: number
  y: number
  /** From 0 to 1: how sure it is that this point lies in the picture. */
  lihood: number
}
/** The 33 points of a body in one picture: an odd one is on the body's left. */
export type PoseFrame = readonly Landmark[]

/** Why there is nothing to see, or nobody to be found. */
export type PoseTrouble = CameraFailure['reason'] | 'gone' | Blindness

interface Watch {
  /** Shows the camera's picture. */
  view: HTMLVideoElement
  /** The phone lies on its side, its right edge up. */
  onSide?: boolean
  /** Of several people, the frame is of the largest. */
  seen(frame: PoseFrame, people: number): void
  /** The camera is open; what finds bodies is there up to this share, and works at 1. */
  opened(share: number): void
  /** It did not open, went to another app or was unplugged, or nothing can be found in its picture. */
  lost(trouble: PoseTrouble): void
}

/** The camera has been taken away when it shows nothing new for so many seconds. */
const PATIENCE = 3

/**
 * Opens the front camera and tells where the body is, as often as it can, until it is closed, which may be at any time.
 * Nothing is told before a body was seen; one that is lost stays where it was, with a likelihood of 0.
 */
export function watchPose({ view, onSide = false, seen, opened, lost }: Watch) {
  const finder = new Worker(new URL('./pose-worker.ts', import.meta.url))
  let camera: Camera | undefined
  let closed = false
  let share = 0
  let nextPicture = 0
  let guard: ReturnType<typeof setInterval>

  function close() {
    closed = true
    clearInterval(guard)
    view.cancelVideoFrameCallback(nextPicture)
    finder.terminate()
    camera?.close()
  }
  function lose(trouble: PoseTrouble) {
    if (closed) return
    close()
    lost(trouble)
  }

  let quiet = 0
  function keepWatch() {
    // Nobody looks: the browser may rest.
    if (document.hidden || view.closest('[inert]')) quiet = 0
    else if (++quiet > PATIENCE) lose('gone')
  }

  let free = false
  let fresh = false
  let last: PoseFrame | undefined

  /** A free finder gets what the camera sees now; what came meanwhile is dropped. */
  async function send() {
    if (!free || !fresh) return
    free = fresh = false
    const picture = typeof VideoFrame === 'undefined' ? await createImageBitmap(view) : new VideoFrame(view)
    finder.postMessage(picture, [picture])
  }
  function next() {
    if (camera?.isOurs()) quiet = 0
    fresh = true
    void send()
    nextPicture = view.requestVideoFrameCallback(next)
  }
  function hear(found: Float32Array) {
    const people = readBodies(found, view, onSide)
    last = people[0] ?? last?.map(point => ({ ...point, lihood: 0 }))
    if (last) seen(last, people.length)
  }

  finder.onmessage = ({ data }: MessageEvent<Finding>) => {
    if (typeof data === 'string') return lose(data)
    if (typeof data === 'number') share = data
    free = share === 1
    void send()
    if (typeof data === 'object') hear(data)
    else if (camera) opened(share)
  }
  // A graphics chip that other apps needed in the meantime may not come back.
  finder.onerror = () => lose(share ? 'blind' : 'offline')

  openCamera(view, { facing: 'front', height: 720 }).then(
    found => {
      camera = found
      if (closed) return camera.close()
      guard = setInterval(keepWatch, 1000)
      nextPicture = view.requestVideoFrameCallback(next)
      opened(share)
    },
    (failure: unknown) => lose(failure instanceof CameraFailure ? failure.reason : 'missing'),
  )
  return {
    close,
    /** From now on, others in the picture are nobody's concern. */
    followOne: () => finder.postMessage('one'),
  }
}

const POINTS = 33
const heightOf = (frame: PoseFrame) => Math.abs(frame[0].y - frame[27].y) + Math.abs(frame[0].x - frame[27].x)

/** All that were found, the largest first. */
const readBodies = (found: Float32Array, view: HTMLVideoElement, onSide: boolean) =>
  Array.from({ length: found.length / POINTS / 2 }, (_, body) =>
    placePoints(found.subarray(body * POINTS * 2, (body + 1) * POINTS * 2), view, onSide),
  ).sort((one, other) => heightOf(other) - heightOf(one))

/** Every picture counts as this high, so that a step is as long before any camera. */
const HEIGHT = 1280

/**
 * Turns shares of the camera's picture into points along the axes of a phone held upright.
 * Where the phone lies on its side but the picture stands (the screen turned with the phone, or there is none to turn),
 * the points are laid on their side instead.
 */
function placePoints(found: Float32Array, view: HTMLVideoElement, onSide: boolean): PoseFrame {
  const turned = onSide && view.videoWidth > view.videoHeight
  const scale = HEIGHT / (turned ? view.videoWidth : view.videoHeight)
  const [width, height] = [view.videoWidth * scale, view.videoHeight * scale]
  return Array.from({ length: found.length / 2 }, (_, index) => {
    const [x, y] = found.subarray(index * 2)
    const lihood = isInside(x) && isInside(y) ? 1 : 0
    return turned ? { x: y * height, y: (1 - x) * width, lihood } : { x: x * width, y: y * height, lihood }
  })
}

/** A hand behind the body is in the picture; feet below its edge are guessed to be on it, or past it. */
const isInside = (share: number) => share > 0.02 && share < 0.98
