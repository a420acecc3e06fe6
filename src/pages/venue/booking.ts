/** A sport for which a venue has courts that can be booked. */
export interface CourtKind {
  id: number
  name: string
}

/** A day on which courts can be booked. */
export interface BallDay {
  date: string
  /** The date as the page shows it, and its weekday. */
  riqi: string
  weekdata: string
  /** JSON text with the times and prices of the day's courts. */
  config: string
}

/** Indexes of a chosen time and court. Closed times are counted, too, even while they are hidden. */
export interface GridPick {
  slot: number
  field: number
}

/**
 * What a venue's page passes to the page where courts and times are chosen. A chosen day is passed by its date, too, as
 * its index `week` changes at midnight.
 */
export interface BookingGridParams {
  id: string
  Ball: CourtKind
  week: number
  date: string
  /** The courts and times that the user had chosen before, if they return to choose others. */
  picks: GridPick[]
}
