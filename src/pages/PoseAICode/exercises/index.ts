import type { Exercise } from './exercise'
import { floor } from './floor'
import { holds } from './holds'
import { jumps } from './jumps'
import { standing } from './standing'

export type { Exercise } from './exercise'

/** Every exercise before the camera, by the name that its page has: pages/PoseAICode/<name>-0. */
export const exercises: Record<string, Exercise> = { ...jumps, ...standing, ...floor, ...holds }
