import { CameraFailure, openCamera } from './camera'
import type { Finding } from './pose-worker'

export interface Landmark {
  x: number
  y: number
  /** From 0 to 1: how sure it is that this point lies in the picture. */
  lihood: number
}
/** The 33 points of a body in one picture: an odd one is on the body's left. */
export type PoseFrame = readonly Landmark[]

interface Watch {
  /** Shows the camera's picture. */
  view: HTMLVideoElement
  /** The phone lies on its side, its right edge up. */
  onSide?: boolean
  /** Of several people, the frame is of the largest. */
  seen(frame: PoseFrame, people: number): void
  /** The camera went to another app or was unplugged, or nothing can be found in its picture any more. */
  lost(reason: 'taken' | 'blind'): void
}

/**
 * Opens the front camera and tells where the body is, as often as it can.
 * Nothing is told before a body was seen; one that is lost stays where it was, with a likelihood of 0.
 */
export async function watchPose({ view, onSide = false, seen, lost }: Watch) {
  const finder = new Worker(new URL('./pose-worker.ts', import.meta.url))
  const camera = await openCamera(view, { facing: 'front', height: 720 }).catch(failure => {
    finder.terminate()
    throw failure
  })
  let nextPicture = 0
  const close = () => {
    view.onended = null
    view.cancelVideoFrameCallback(nextPicture)
    finder.terminate()
    camera.close()
  }
  const lose = (reason: 'taken' | 'blind') => {
    close()
    lost(reason)
  }
  view.onended = () => lose('taken')

  let free = false
  let fresh = false
  let last: PoseFrame | undefined
  const hear = (data: Float32Array) => {
    const people = readBodies(data, view, onSide)
    last = people[0] ?? last?.map(point => ({ ...point, lihood: 0 }))
    if (last) seen(last, people.length)
  }

  /** A free finder gets what the camera sees now; what came meanwhile is dropped. */
  const send = () => {
    if (!free || !fresh) return
    free = fresh = false
    const image = new VideoFrame(view)
    finder.postMessage(image, [image])
  }
  const next = () => {
    fresh = true
    send()
    nextPicture = view.requestVideoFrameCallback(next)
  }
  nextPicture = view.requestVideoFrameCallback(next)

  try {
    await new Promise<void>((ready, failed) => {
      finder.onerror = failed
      finder.onmessage = ({ data }: MessageEvent<Finding>) => {
        if (data === 'failed') return failed()
        free = true
        send()
        if (data === 'ready') return ready()
        hear(data)
      }
    })
  } catch {
    close()
    throw new CameraFailure('blind')
  }
  // A graphics chip that other apps needed in the meantime may not come back.
  finder.onerror = () => lose('blind')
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
