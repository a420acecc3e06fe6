/** How tall (cm) and how heavy (kg) people can say they are, small children too: every ruler and picker takes these. */
export const heights = { min: 50, max: 350 }
export const weights = { min: 10, max: 310 }
