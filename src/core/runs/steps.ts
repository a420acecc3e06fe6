/** Estimated length of a step, for workouts whose steps are counted but whose distance isn't measured. */
export const KILOMETRES_A_STEP = 0.00065
export const KILOCALORIES_A_KILOMETRE = 70
