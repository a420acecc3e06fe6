import { codes } from './codes'
import { files } from './files'
import { people } from './people'
import { sports } from './sports'

/** All that the servers know. What users do changes it, until the server stops. */
export const world = { codes, files, people, sports }
export type World = typeof world
