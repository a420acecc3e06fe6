const plantedTrees = new Set<string>()

/** Who has had a tree planted beside the path of an event. */
export const trees = {
  has: (person: number, event: number) => plantedTrees.has(`${person} ${event}`),
  plant: (person: number, event: number) => void plantedTrees.add(`${person} ${event}`),
}
