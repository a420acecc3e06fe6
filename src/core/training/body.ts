/**
 * Ranges of height (cm) and weight (kg) that users can choose, small children included. Every ruler and picker uses
 * them.
 */
export const heightRange = { min: 50, max: 350 }
export const weightRange = { min: 10, max: 310 }
