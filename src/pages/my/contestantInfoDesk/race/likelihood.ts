/** A runner's pace in metres a second, and for how many seconds it has been observed. */
export interface Pace {
  pace: number
  watched: number
}

/**
 * In metres a second: the average pace, how much runners differ from it, and how much a runner's own pace varies (both
 * as standard deviations).
 */
const PACE_MPS = { pace: 3, others: 0.85, self: 0.35 }
/** After this time, a runner's observed pace counts as much as the average pace. */
const HALF_KNOWN_SECONDS = 300
/** After this time, the weight of the observed pace no longer grows. */
const WELL_KNOWN_SECONDS = 1800

/** Usual error of positions, along the course. */
const ALONG_ERROR_M = 20
/** Usual error of positions, if the phone doesn't move. */
const STILL_ERROR_M = 12
/** How far from the start line runners usually wait. */
const START_AREA_M = 150
/** Minimum probability that a runner is still waiting for the start when the phone first finds their position. */
const MIN_WAITING_PROBABILITY = 0.15

export const UNKNOWN_PACE: Pace = { pace: PACE_MPS.pace, watched: 0 }

/**
 * Normal distribution: probability density at the distance `off` from the expected place. `usual` is the standard
 * deviation. `planeDensity` is the same in two dimensions.
 */
export const normalDensity = (off: number, usual: number) =>
  Math.exp(-0.5 * (off / usual) ** 2) / (usual * Math.sqrt(2 * Math.PI))
export const planeDensity = (off: number, usual: number) => normalDensity(off, usual) * normalDensity(0, usual)
/** Approximate share of a normal distribution that is below a value. */
const shareBelow = (value: number, usual: number) => 1 / (1 + Math.exp((-1.7 * value) / usual))

/**
 * Returns how likely a runner has run, rested or set off within these seconds, in which their position moved by `moved`
 * metres. `isNew`: it is their first position.
 */
export function likelihoodOf({ pace, watched }: Pace, seconds: number, moved: number, isNew: boolean) {
  const way = pace * seconds
  const spread = Math.hypot(
    ALONG_ERROR_M,
    (PACE_MPS.self + (PACE_MPS.others * HALF_KNOWN_SECONDS) / (HALF_KNOWN_SECONDS + watched)) * seconds,
  )
  return {
    // Assumes that half of the runners have run for all these seconds, and that the others set off in between.
    ran: (metres: number) =>
      (normalDensity(metres - way, spread) +
        (shareBelow(metres, ALONG_ERROR_M) - shareBelow(metres - way, ALONG_ERROR_M)) / Math.max(way, ALONG_ERROR_M)) /
      2,
    ranAtLeast: (metres: number) => (shareBelow(way - metres, spread) + Math.max(0, 1 - metres / way)) / 2,
    stayed: planeDensity(moved, isNew ? START_AREA_M : Math.hypot(STILL_ERROR_M, Math.min(seconds, 150))),
    beginsToRest: 0.05 * Math.min(seconds / 600, 1),
    restsOn: Math.max(Math.exp(-seconds / 300), isNew ? MIN_WAITING_PROBABILITY : 0.05),
    setsOff: isNew ? 0.5 : 0.5 * (1 - Math.exp(-seconds / 300)),
  }
}

/** Updates a runner's pace after they were seen running the whole time. */
export const learnPace = ({ pace, watched }: Pace, seconds: number, metres: number): Pace => ({
  pace: pace + (metres - pace * seconds) / (HALF_KNOWN_SECONDS + watched),
  watched: Math.min(watched + seconds, WELL_KNOWN_SECONDS),
})
