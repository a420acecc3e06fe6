import { expect, it } from 'vitest'
import { centredCrop, movedCrop } from './crop'

const frame = { width: 300, height: 150 }
const picture = { width: 600, height: 600 }
const still = { x: 0, y: 0 }

it('fills the frame with a picture of any shape', () => {
  expect(centredCrop(picture, frame)).toEqual({ scale: 0.5, x: 0, y: -75 })
  expect(centredCrop({ width: 100, height: 25 }, frame)).toEqual({ scale: 6, x: -150, y: 0 })
})

it('still fills the frame after the picture was moved or made smaller', () => {
  const start = centredCrop(picture, frame)
  expect(movedCrop(picture, frame, start, { x: 40, y: 500 })).toEqual({ scale: 0.5, x: 0, y: 0 })
  expect(movedCrop(picture, frame, start, { x: -40, y: -500 })).toEqual({ scale: 0.5, x: 0, y: -150 })
  expect(movedCrop(picture, frame, start, still, 0.1, { x: 150, y: 75 })).toEqual(start)
})

it('zooms in around the point between the fingers, up to a limit', () => {
  const larger = movedCrop(picture, frame, centredCrop(picture, frame), still, 2, { x: 150, y: 75 })
  expect(larger).toEqual({ scale: 1, x: -150, y: -225 })
  expect(movedCrop(picture, frame, larger, still, 100).scale).toBe(4)
})
