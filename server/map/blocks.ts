import type { Point } from './ground'

/** Size of a block in metres. */
const [WIDE, DEEP] = [190, 140]

/** A number from 0 to 1 that looks random, but is always the same for a block. */
const chance = (column: number, row: number) => {
  const wave = Math.sin(column * 127.1 + row * 311.7) * 43758.5453
  return wave - Math.floor(wave)
}

/** Whether a point is inside an outline: then a line from it to the left crosses the outline an odd number of times. */
const holds = (outline: Point[], [x, y]: Point) =>
  outline.reduce((inside, [ax, ay], i) => {
    const [bx, by] = outline.at(i - 1)!
    return ay > y !== by > y && x < ax + ((y - ay) / (by - ay)) * (bx - ax) ? !inside : inside
  }, false)

/** Fills a part of the town with blocks: streets without names, houses, and here and there a garden. */
export function blocksOf(outline: Point[], angle: number) {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  // A rough outline is exact enough to tell inside from outside, and much faster.
  const rough = outline.filter((_, i) => i % 8 === 0)
  const turned = rough.map(([x, y]): Point => [x * cos + y * sin, y * cos - x * sin])
  const back = ([x, y]: Point): Point => [x * cos - y * sin, y * cos + x * sin]

  const streets: Point[][] = []
  const houses: Point[][] = []
  const gardens: Point[][] = []

  function build(column: number, row: number) {
    // `x`, `y`, `width` and `depth` are shares of the block's size.
    const at = (x: number, y: number): Point => [(column + x) * WIDE, (row + y) * DEEP]
    const plot = (x: number, y: number, width: number, depth: number) =>
      [at(x, y), at(x + width, y), at(x + width, y + depth), at(x, y + depth)].map(back)

    const corners = [at(0, 0), at(1, 0), at(1, 1), at(0, 1)]
    if (!corners.every(corner => holds(turned, corner))) return
    const luck = chance(column, row)
    if (luck > 0.2) streets.push([at(0, 0), at(1, 0)].map(back))
    if (chance(row, column) > 0.2) streets.push([at(0, 0), at(0, 1)].map(back))
    if (luck < 0.035) return void gardens.push(plot(0.08, 0.1, 0.84, 0.8))

    const count = 2 + Math.floor(luck * 3)
    for (let i = 0; i < count; i++) {
      const x = 0.1 + (0.82 / count) * i
      houses.push(plot(x, 0.14, 0.6 / count, 0.2 + chance(i, row) * 0.12))
      if (chance(column + i, row) > 0.25) houses.push(plot(x, 0.6, 0.66 / count, 0.26))
    }
  }

  const [xs, ys] = [turned.map(([x]) => x / WIDE), turned.map(([, y]) => y / DEEP)]
  for (let column = Math.floor(Math.min(...xs)); column < Math.max(...xs); column++) {
    for (let row = Math.floor(Math.min(...ys)); row < Math.max(...ys); row++) build(column, row)
  }
  return { streets, houses, gardens }
}
