/** A sport for which a venue has fields that can be booked. */
export interface FieldKind {
  id: number
  name: string
}

/** A day on which fields can be booked. */
export interface BallDay {
  date: string
  /** The date as the page shows it, and its weekday. */
  riqi: string
  weekdata: string
  /** JSON text with the times and prices of the day's fields. */
  config: string
}

/** Indexes of a chosen time and field. Closed times are counted, too, even while they are hidden. */
export interface GridPick {
  slot: number
  field: number
}

/**
 * What a venue's page passes to the page where courts and times are chosen. A chosen day is passed by its date, too, as
 * its index `week` changes at midnight.
 */
export interface GridOpening {
  id: string
  Ball: FieldKind
  week: number
  date: string
  /** The courts and times that the user had chosen before, if they return to choose others. */
  picks: GridPick[]
}
