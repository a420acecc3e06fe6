import type { Exercise } from './exercise'
import { floor } from './floor'
import { holds } from './holds'
import { jumps } from './jumps'
import { standing } from './standing'

export type { Exercise } from './exercise'

/** All exercises before the camera, by the name in their page's route: pages/PoseAICode/<name>-0. */
export const exercises: Record<string, Exercise> = { ...jumps, ...standing, ...floor, ...holds }
