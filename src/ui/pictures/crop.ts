export interface Size {
  width: number
  height: number
}
interface Spot {
  x: number
  y: number
}
/** Position of a picture behind a frame: its scale, and its top left corner relative to that of the frame. */
export interface Crop extends Spot {
  scale: number
}

const MAX_ZOOM = 8
const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** Returns the position at which the picture just covers the frame, and both have the same centre. */
export function centredCrop(picture: Size, frame: Size): Crop {
  const scale = Math.max(frame.width / picture.width, frame.height / picture.height)
  return { scale, x: (frame.width - picture.width * scale) / 2, y: (frame.height - picture.height * scale) / 2 }
}

/**
 * Moves and zooms the picture, so that it always covers the whole frame. The point `about` stays in place while
 * zooming.
 */
export function movedCrop(
  picture: Size,
  frame: Size,
  crop: Crop,
  by: Spot,
  times = 1,
  about: Spot = { x: 0, y: 0 },
): Crop {
  const least = centredCrop(picture, frame).scale
  const scale = within(crop.scale * times, least, least * MAX_ZOOM)
  const place = (corner: number, at: number, way: number, side: number, room: number) =>
    within(at - ((at - corner) * scale) / crop.scale + way, room - side * scale, 0)
  return {
    scale,
    x: place(crop.x, about.x, by.x, picture.width, frame.width),
    y: place(crop.y, about.y, by.y, picture.height, frame.height),
  }
}
