const plantedTrees = new Set<string>()

/** Who has paid for a tree beside the path of an event. */
export const trees = {
  has: (person: number, event: number) => plantedTrees.has(`${person} ${event}`),
  plant: (person: number, event: number) => void plantedTrees.add(`${person} ${event}`),
}
