export interface Size {
  width: number
  height: number
}
interface Spot {
  x: number
  y: number
}
/** How a picture lies behind a frame: its scale, and where its corner is, seen from that of the frame. */
export interface Cut extends Spot {
  scale: number
}

const LARGEST = 8
const within = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** At first the picture covers the frame, its middle in the middle. */
export function centred(picture: Size, frame: Size): Cut {
  const scale = Math.max(frame.width / picture.width, frame.height / picture.height)
  return { scale, x: (frame.width - picture.width * scale) / 2, y: (frame.height - picture.height * scale) / 2 }
}

/** Moves the picture, and makes it larger or smaller about a spot; no side of the frame is ever left bare. */
export function moved(picture: Size, frame: Size, cut: Cut, by: Spot, times = 1, about: Spot = { x: 0, y: 0 }): Cut {
  const least = centred(picture, frame).scale
  const scale = within(cut.scale * times, least, least * LARGEST)
  const place = (corner: number, at: number, way: number, side: number, room: number) =>
    within(at - ((at - corner) * scale) / cut.scale + way, room - side * scale, 0)
  return {
    scale,
    x: place(cut.x, about.x, by.x, picture.width, frame.width),
    y: place(cut.y, about.y, by.y, picture.height, frame.height),
  }
}
