import { Refusal } from '@/core/api/failures'
import { createCanvas } from '@/platform/canvas'
import { HttpFailure } from '@/platform/http'
import { busy, openLazyOverlay, toast } from '@/platform/dialogs'

/** What users can photograph, and what the camera view shows meanwhile. */
export const PHOTO_SUBJECTS = {
  'card-front': {
    facing: 'back',
    title: '拍摄身份证人像面',
    hint: '将证件置于虚线框内，确保文字清晰',
    frame: '/static/my/card/aim-front.svg',
  },
  'card-back': {
    facing: 'back',
    title: '拍摄身份证国徽面',
    hint: '将证件置于虚线框内，确保文字清晰',
    frame: '/static/my/card/aim-back.svg',
  },
  face: {
    facing: 'front',
    title: '拍摄人脸',
    hint: '请正对手机，保持光线充足',
    frame: '/static/my/face/aim.svg',
  },
} as const
export type PhotoSubject = keyof typeof PHOTO_SUBJECTS

/**
 * Lets the user take a photo. One of a card may also be picked from the album. Returns the photo's path, or undefined
 * if the user cancels.
 */
export const takePhoto = (subject: PhotoSubject) =>
  openLazyOverlay<string>(() => import('./PhotoView.vue'), { subject })

/**
 * Returns the part of the camera's picture that lies in a frame. The picture fills `view`, and the frame is in its
 * middle. If a card was photographed lengthwise on the upright phone, the result is turned, so that it can be read.
 */
export function cropToFrame(view: HTMLVideoElement, frame: HTMLElement, isCard: boolean) {
  const [seen, part] = [view, frame].map(element => element.getBoundingClientRect())
  const scale = Math.min(view.videoWidth / seen.width, view.videoHeight / seen.height)
  const [width, height] = [part.width * scale, part.height * scale]
  const [left, top] = [(view.videoWidth - width) / 2, (view.videoHeight - height) / 2]
  const isAcross = isCard && height > width

  const canvas = createCanvas(isAcross ? height : width, isAcross ? width : height)
  if (isAcross) {
    canvas.pen.translate(0, width)
    canvas.pen.rotate(-Math.PI / 2)
  }
  canvas.pen.drawImage(view, left, top, width, height, 0, 0, width, height)
  return canvas.toFile('image/jpeg', 0.9)
}

/**
 * Shows that a photo is being recognised, and returns the result. If that fails, it tells the user why, and returns
 * undefined.
 */
export async function recognise<Result>(work: () => Promise<Result>, failure?: string) {
  const done = busy('识别中')
  try {
    return await work()
  } catch (error) {
    if (error instanceof Refusal) toast(error.message || (failure ?? '没有识别出来，请再试一次'))
    else if (error instanceof HttpFailure) toast(error.words || (failure ?? '识别失败，请检查网络后重试'))
    else throw error
  } finally {
    done()
  }
}
