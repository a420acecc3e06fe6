import { recordStream } from '@/platform/camera'

/**
 * Records the camera's picture with the count in its corner. Returns a function that ends the recording and returns its
 * path.
 */
export function recordVideo(view: HTMLVideoElement, count: () => number) {
  const canvas = document.createElement('canvas')
  canvas.width = view.videoWidth
  canvas.height = view.videoHeight
  const paint = canvas.getContext('2d')!
  const unit = canvas.width / 750
  paint.font = `${32 * unit}px sans-serif`

  let running = true
  const draw = () => {
    if (!running) return
    paint.drawImage(view, 0, 0)
    paint.fillStyle = '#d8d8d8'
    paint.fillRect(50 * unit, 30 * unit, 250 * unit, 130 * unit)
    paint.fillStyle = '#000'
    paint.fillText(String(count()), 70 * unit, 105 * unit)
    view.requestVideoFrameCallback(draw)
  }
  draw()
  const stop = recordStream(canvas.captureStream(), 'exercise')

  return () => {
    running = false
    return stop().catch(() => undefined)
  }
}
