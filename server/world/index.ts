import { people } from './people'

/** All that the servers know. What users do changes it, until the server stops. */
export const world = { people }
export type World = typeof world
