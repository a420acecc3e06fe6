/** A sport of a venue that has fields to let. */
export interface FieldKind {
  id: number
  name: string
}

/** A day on which fields are let. */
export interface BallDay {
  date: string
  /** As people read it, and its weekday. */
  riqi: string
  weekdata: string
  /** JSON text of what the day's fields cost. */
  config: string
}

/** Somebody's choice: a time by its own number, which a closed hour before it doesn't change, and a field from 0. */
export interface GridPick {
  slot: number
  field: number
}

/** What the page of a venue tells the grid. A day keeps its date: by its place in the list it would change at midnight. */
export interface GridOpening {
  id: string
  Ball: FieldKind
  week: number
  date: string
  /** What was chosen before, when somebody comes back to choose anew. */
  picks: GridPick[]
}
