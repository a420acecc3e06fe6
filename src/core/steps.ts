/** For estimates where the steps are known, but not the way. */
export const KILOMETRES_A_STEP = 0.00065
export const KILOCALORIES_A_KILOMETRE = 70
