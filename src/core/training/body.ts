/**
 * Ranges of height (cm) and weight (kg) that users can choose, small children included. Every ruler and picker uses
 * them.
 */
export const heights = { min: 50, max: 350 }
export const weights = { min: 10, max: 310 }
