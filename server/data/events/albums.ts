import { photoUrl } from '../../api'
import { refuse } from '../../refusal'
import { timeText, minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'
import { eventOf, type CityEvent } from './events'

/** A photo or video that photographers along the course have taken of a person. */
interface Shot {
  id: number
  person: number
  event: CityEvent
  path: string
  time: string
  isCollected: boolean
  /**
   * Whether the photo was removed from its event's album, alone or with the whole album. It is still among all photos.
   */
  isLoose: boolean
}

const shots = recordsOfPeople<Shot>()

/** All photos of a person, the person's favourites (`own`), or the photos of one event. */
export type Album = 'all' | 'own' | CityEvent

export const shotsIn = (person: number, album: Album) =>
  shots.filter(
    shot =>
      shot.person === person &&
      (album === 'all' || (album === 'own' ? shot.isCollected : shot.event === album && !shot.isLoose)),
  )

/** The events for which a person has an album, the latest first. */
export const eventAlbums = (person: number) =>
  [...new Set(shotsIn(person, 'all').flatMap(({ event, isLoose }) => (isLoose ? [] : [event])))].sort(
    (a, b) => Number(b.start) - Number(a.start),
  )

export function dropAlbum(person: number, album: Album) {
  if (typeof album === 'string') refuse('这个相册不能删除')
  for (const shot of shotsIn(person, album)) shot.isLoose = true
}

const shotOf = (person: number, id: number) =>
  shots.find(shot => shot.id === id && shot.person === person) ?? refuse('照片不存在')

/** Removes a photo from an album. Only removing it from the album of all photos deletes it. */
export function removeShot(person: number, id: number, album: Album) {
  const shot = shotOf(person, id)
  if (album === 'own') shot.isCollected = false
  else if (album === 'all') shots.splice(shots.indexOf(shot), 1)
  else shot.isLoose = true
}

export const toggleFavourite = (person: number, id: number) => {
  const shot = shotOf(person, id)
  return (shot.isCollected = !shot.isCollected)
}

const { qing, zhe, man } = sampleUsers

function addSampleShots(person: number, id: number, paths: string[]) {
  const event = eventOf(id)
  for (const [at, path] of paths.entries())
    shots.push({
      id: shots.length + 1,
      person,
      event,
      path,
      time: timeText(minutesAfter(event.start, 12 + at * 7)),
      isCollected: at === 1,
      isLoose: false,
    })
}

addSampleShots(qing.id, 42, [
  ...['river-day-run-qing-man-3', 'river-day-sprint-qing-5', 'road-day-run-qing-zhou-8'].map(photoUrl),
  '/uploads/run.mp4',
  ...['river-day-jump-qing-11', 'track-day-walk-qing-man-2', 'river-dawn-jog-qing-6'].map(photoUrl),
])
addSampleShots(qing.id, 7, ['river-dusk-run-qing-8', 'hills-dusk-jog-qing-4'].map(photoUrl))
addSampleShots(zhe.id, 6, ['river-dawn-run-zhe-3', 'river-dawn-jog-zhe-man-2', 'road-day-sprint-zhe-5'].map(photoUrl))
addSampleShots(man.id, 6, ['river-dusk-run-man-gu-3', 'river-dawn-jog-zhe-man-2'].map(photoUrl))
