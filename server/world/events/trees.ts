const planted = new Set<string>()

/** Who has had a tree planted beside the path of which event. */
export const trees = {
  has: (person: number, event: number) => planted.has(`${person} ${event}`),
  plant: (person: number, event: number) => void planted.add(`${person} ${event}`),
}
