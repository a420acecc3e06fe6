import { placeOf, type Point } from './ground'

/** A line on a world map whose sides are 1 long, and the box around it. */
export interface Shape {
  points: Point[]
  box: [left: number, top: number, right: number, bottom: number]
}

/** Converts a point to the projection that web maps use. */
export const project = (point: Point): Point => {
  const [longitude, latitude] = placeOf(point)
  const sine = Math.sin((latitude * Math.PI) / 180)
  return [longitude / 360 + 0.5, 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)]
}

export function shape(line: readonly Point[]): Shape {
  const points = line.map(project)
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
  return { points, box: [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)] }
}

/** Cuts a line to the square from `low` to `high`. Returns the parts that are inside or close to it. */
export function cutLine(points: Point[], low: number, high: number): Point[][] {
  const stretches: Point[][] = [[]]
  points.forEach((point, i) => {
    const near = [points[i - 1] ?? point, point, points[i + 1] ?? point]
    const isAway = ([0, 1] as const).some(axis => near.every(at => at[axis] < low) || near.every(at => at[axis] > high))
    if (isAway) stretches.push([])
    else stretches.at(-1)!.push(point)
  })
  return stretches.filter(stretch => stretch.length > 1)
}

/** Cuts an area to the square from `low` to `high`, at one edge after the other. */
export function cutArea(outline: Point[], low: number, high: number): Point[] {
  const edges = [
    [0, low, 1],
    [0, high, -1],
    [1, low, 1],
    [1, high, -1],
  ] as const
  return edges.reduce<Point[]>((left, [axis, edge, inwards]) => {
    const depth = (point: Point) => (point[axis] - edge) * inwards
    return left.flatMap((to, i) => {
      const from = left.at(i - 1)!
      const [a, b] = [depth(from), depth(to)]
      if (a < 0 === b < 0) return b < 0 ? [] : [to]
      const share = a / (a - b)
      const crossing: Point = [from[0] + (to[0] - from[0]) * share, from[1] + (to[1] - from[1]) * share]
      return b < 0 ? [crossing] : [crossing, to]
    })
  }, outline)
}
