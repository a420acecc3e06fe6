import { CameraFailure, openCamera, type Camera } from './camera'
import type { DetectionFailure, DetectorMessage } from './pose-worker'

export interface Landmark {
  x: number
  y: number
  /** From 0 to 1: how sure it is that this point lies in the picture. */
  lihood: number
}
/** The 33 points of a body in one picture. Those with an odd index are on the body's left. */
export type PoseFrame = readonly Landmark[]

/** Why the camera shows nothing, or no bodies can be found. */
export type PoseTrouble = CameraFailure['reason'] | 'gone' | DetectionFailure

interface WatchOptions {
  /** Shows the camera's picture. */
  view: HTMLVideoElement
  /** The phone lies on its side, its right edge up. */
  onSide?: boolean
  /** Called for each picture, with the largest person in it and the number of people. */
  seen(frame: PoseFrame, people: number): void
  /**
   * Called when the camera is open, and then whenever more of the pose detection has been loaded. Once `share` is 1,
   * the detection works.
   */
  opened(share: number): void
  /**
   * Called if the camera can't be opened, is taken by another app or unplugged, or if no bodies can be found in its
   * picture.
   */
  lost(trouble: PoseTrouble): void
}

/** If the camera shows no new picture for longer than this, another app has taken it. */
const MAX_STILL_SECONDS = 3

/**
 * Opens the front camera and reports the position of the body as often as possible, until `close` is called, which may
 * be at any time. Reports nothing until a body has been found. If the body disappears, its last position is reported,
 * with a likelihood of 0.
 */
export function watchPose({ view, onSide = false, seen, opened, lost }: WatchOptions) {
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
    // While the page isn't visible, the browser may pause the camera's pictures. This time doesn't count.
    if (document.hidden || view.closest('[inert]')) quiet = 0
    else if (++quiet > MAX_STILL_SECONDS) lose('gone')
  }

  let free = false
  let fresh = false
  let last: PoseFrame | undefined

  /**
   * Sends the camera's present picture to the worker if that is free. Pictures that came while it was busy are skipped.
   */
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

  finder.onmessage = ({ data }: MessageEvent<DetectorMessage>) => {
    if (typeof data === 'string') return lose(data)
    if (typeof data === 'number') share = data
    free = share === 1
    void send()
    if (typeof data === 'object') hear(data)
    else if (camera) opened(share)
  }
  // The worker may also fail later, for example if other apps need the graphics chip. It doesn't recover from that.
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
    /** From now on, only one person is searched for, which is faster. */
    followOne: () => finder.postMessage('one'),
  }
}

const POINTS_PER_BODY = 33
const heightOf = (frame: PoseFrame) => Math.abs(frame[0].y - frame[27].y) + Math.abs(frame[0].x - frame[27].x)

/** All bodies that were found, the largest first. */
const readBodies = (found: Float32Array, view: HTMLVideoElement, onSide: boolean) =>
  Array.from({ length: found.length / POINTS_PER_BODY / 2 }, (_, body) =>
    placePoints(found.subarray(body * POINTS_PER_BODY * 2, (body + 1) * POINTS_PER_BODY * 2), view, onSide),
  ).sort((one, other) => heightOf(other) - heightOf(one))

/** All pictures are scaled to this height, so that a movement has the same size before any camera. */
const PICTURE_HEIGHT = 1280

/**
 * Converts a body's points from shares of the camera's picture into lengths, measured as if the screen were upright. If
 * the phone lies on its side and the picture is wide, the screen has turned, or can't turn at all: the points are then
 * turned back by 90 degrees.
 */
function placePoints(found: Float32Array, view: HTMLVideoElement, onSide: boolean): PoseFrame {
  const turned = onSide && view.videoWidth > view.videoHeight
  const scale = PICTURE_HEIGHT / (turned ? view.videoWidth : view.videoHeight)
  const [width, height] = [view.videoWidth * scale, view.videoHeight * scale]
  return Array.from({ length: found.length / 2 }, (_, index) => {
    const [x, y] = found.subarray(index * 2)
    const lihood = isInside(x) && isInside(y) ? 1 : 0
    return turned ? { x: y * height, y: (1 - x) * width, lihood } : { x: x * width, y: y * height, lihood }
  })
}

/**
 * Whether a coordinate is inside the picture. For points at its edge or beyond, such as feet below the picture, the
 * body recognition only guesses. A hand behind the body counts as inside.
 */
const isInside = (share: number) => share > 0.02 && share < 0.98
