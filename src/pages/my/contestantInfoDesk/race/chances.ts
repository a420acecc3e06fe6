/** How fast somebody runs, in metres a second, and for how many seconds that has been watched. */
export interface Pace {
  pace: number
  watched: number
}

/** The usual pace in metres a second, what others differ from it, and everybody from themselves. */
const USUAL = { pace: 3, others: 0.85, self: 0.35 }
/** In seconds: when a runner's own pace counts as much as that of others, and when its weight stops growing. */
const KNOWN = 300
const WELL_KNOWN = 1800

/** In metres: how far off receivers usually are along a course, and of somebody who stands still. */
const ALONG = 20
const STILL = 12
/** Who is first seen so many metres from the start has most likely not run yet: so likely at least they still wait. */
const AT_START = 150
const WAITS = 0.15

export const UNKNOWN_PACE: Pace = { pace: USUAL.pace, watched: 0 }

/** How likely somebody is so far off, along a line or in the plane; `usual` is the standard deviation. */
export const bell = (off: number, usual: number) =>
  Math.exp(-0.5 * (off / usual) ** 2) / (usual * Math.sqrt(2 * Math.PI))
export const planeBell = (off: number, usual: number) => bell(off, usual) * bell(0, usual)
/** How much of a bell lies below. */
const below = (value: number, usual: number) => 1 / (1 + Math.exp((-1.7 * value) / usual))

/** What a runner may have done in so many seconds, in which they have moved so many metres. */
export function chancesOf({ pace, watched }: Pace, seconds: number, moved: number, isNew: boolean) {
  const way = pace * seconds
  const spread = Math.hypot(ALONG, (USUAL.self + (USUAL.others * KNOWN) / (KNOWN + watched)) * seconds)
  return {
    // Half run all the time, half set off at any moment of it.
    ran: (metres: number) =>
      (bell(metres - way, spread) + (below(metres, ALONG) - below(metres - way, ALONG)) / Math.max(way, ALONG)) / 2,
    ranAtLeast: (metres: number) => (below(way - metres, spread) + Math.max(0, 1 - metres / way)) / 2,
    stayed: planeBell(moved, isNew ? AT_START : Math.hypot(STILL, Math.min(seconds, 150))),
    beginsToRest: 0.05 * Math.min(seconds / 600, 1),
    restsOn: Math.max(Math.exp(-seconds / 300), isNew ? WAITS : 0.05),
    setsOff: isNew ? 0.5 : 0.5 * (1 - Math.exp(-seconds / 300)),
  }
}

/** Learns from somebody who has been seen running all the time. */
export const learnPace = ({ pace, watched }: Pace, seconds: number, metres: number): Pace => ({
  pace: pace + (metres - pace * seconds) / (KNOWN + watched),
  watched: Math.min(watched + seconds, WELL_KNOWN),
})
