import { districts } from './city'
import { codes } from './codes'
import { communities } from './communities'
import { agreements, news, notices, posters, videoCategories, videos } from './content'
import { events } from './events'
import { files } from './files'
import { blocks, follows } from './follows'
import { goods } from './goods'
import { payments } from './payments'
import { people } from './people'
import { posts } from './posts'
import { routes } from './routes'
import { shops } from './shops'
import { songLists } from './songs'
import { sports } from './sports'
import { venues } from './venues'
import { workouts } from './workouts'

/** All that the servers know. What users do changes it, until the server stops. */
export const world = {
  agreements,
  blocks,
  codes,
  communities,
  districts,
  events,
  files,
  follows,
  goods,
  news,
  notices,
  payments,
  people,
  posters,
  posts,
  routes,
  shops,
  songLists,
  sports,
  venues,
  videoCategories,
  videos,
  workouts,
}
