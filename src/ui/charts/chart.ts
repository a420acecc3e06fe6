/** Round numbers for the grid lines of a chart, from below the smallest value to above the largest. */
export function ticks(values: readonly number[], divisions = 4) {
  const largest = Math.max(...values, 0) || 1
  const smallest = Math.min(...values, largest)
  // On a scale from 0, values that are close together would look like a flat line.
  const from = smallest < largest && smallest > largest / 2 ? smallest : Math.min(smallest, 0)
  const rough = (largest - from) / divisions
  const size = 10 ** Math.floor(Math.log10(rough))
  const step = [1, 2, 2.5, 5, 10]
    .map(each => each * size)
    .find(each => Math.floor(from / each) * each + each * divisions >= largest)!
  const first = Math.floor(from / step) * step
  return Array.from({ length: divisions + 1 }, (_, at) => Number((first + at * step).toPrecision(10)))
}

/** SVG points of a polygon around 0,0, the first at the top. A reach of 1 touches the outer ring. */
export const polygonPoints = (reaches: readonly number[]) =>
  reaches
    .map((reach, at) => {
      const turn = (at / reaches.length) * 2 * Math.PI
      return `${(Math.sin(turn) * reach).toFixed(3)},${(-Math.cos(turn) * reach).toFixed(3)}`
    })
    .join(' ')
