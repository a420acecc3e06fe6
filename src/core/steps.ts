/** What steps are taken for where the way itself can't be followed. */
export const KILOMETRES_A_STEP = 0.00065
export const KILOCALORIES_A_KILOMETRE = 70
