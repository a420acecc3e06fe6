import type { Kind } from './workouts'

/** A way that somebody ran, walked or rode and gave to the others. */
export interface SportsRoute {
  id: number
  /** Who gave it. */
  person: number
  /** The workout whose track it is. */
  workout: number
  title: string
  kind: Kind
  /** From 1 to 5. */
  difficulty: number
  address: string
}

export const routes: SportsRoute[] = []
