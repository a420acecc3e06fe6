import { CameraFailure, openCamera } from './camera'
import type { Finding, Task } from './pose-worker'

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
  seen(frame: PoseFrame): void
  /** The camera went to another app, or was unplugged. */
  lost(): void
}

/**
 * Opens the front camera and tells where the body is, as often as it can. Answers how to close it.
 * Nothing is told before a body was seen; one that is lost stays where it was, with a likelihood of 0.
 */
export async function watchPose({ view, onSide = false, seen, lost }: Watch) {
  const finder = new Worker(new URL('./pose-worker.ts', import.meta.url))
  const camera = await openCamera(view, { facing: 'front', height: 720 }).catch(failure => {
    finder.terminate()
    throw failure
  })
  const close = () => {
    view.onended = null
    finder.terminate()
    camera.close()
  }
  view.onended = () => {
    close()
    lost()
  }

  let free = false
  let fresh = false
  let last: PoseFrame | undefined

  /** A free finder gets what the camera sees now; what came meanwhile is dropped. */
  const send = () => {
    if (!free || !fresh) return
    free = fresh = false
    const image = new VideoFrame(view)
    finder.postMessage({ image, turn: onSide && !isWide(view) ? 90 : 0 } satisfies Task, [image])
  }
  const next = () => {
    fresh = true
    send()
    view.requestVideoFrameCallback(next)
  }
  view.requestVideoFrameCallback(next)

  try {
    await new Promise<void>((ready, failed) => {
      finder.onerror = failed
      finder.onmessage = ({ data }: MessageEvent<Finding>) => {
        if (data === 'failed') return failed()
        free = true
        send()
        if (data === 'ready') return ready()
        last = data.length ? placePoints(data, view, onSide) : last?.map(point => ({ ...point, lihood: 0 }))
        if (last) seen(last)
      }
    })
  } catch {
    close()
    throw new CameraFailure('blind')
  }
  return close
}

const isWide = (view: HTMLVideoElement) => view.videoWidth > view.videoHeight

/** Every picture counts as this high, so that a step is as long before any camera. */
const HEIGHT = 1280

/**
 * Turns shares of the camera's picture into points along the axes of a phone held upright.
 * Where the phone lies on its side but the picture stands (the screen turned with the phone, or there is none to turn),
 * the points are laid on their side instead.
 */
function placePoints(found: Float32Array, view: HTMLVideoElement, onSide: boolean): PoseFrame {
  const turned = onSide && isWide(view)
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
