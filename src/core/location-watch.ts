import { events } from '@/platform/events'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { writeStorage } from '@/platform/storage'
import { plainPost } from './ai-service'
import { config } from './config'
import { readKept } from './records'

interface WatchOptions {
  /** Name of the event that brings every position. */
  key: string
  /** The oldest position that still serves, in ms. */
  time: number
  enableHighAccuracy: boolean | 'true' | 'false'
}

/** What comes with the event. */
export interface Located {
  msg: { key: number; code: 1; data: Position }
}

const WATCHES = 'watchId'
const running = () => readKept<number[]>(WATCHES, [0])

export const locationWatch = {
  runStart({ key, time, enableHighAccuracy }: WatchOptions) {
    const id = watchLocation({ maximumAge: time, highAccuracy: String(enableHighAccuracy) === 'true' }, data => {
      const located: Located = { msg: { key: id, code: 1, data } }
      events.emit(key, located)
    })
    writeStorage(WATCHES, [...running(), id])
  },

  /** Stops every watch, whoever started it. */
  clearLocation() {
    running().forEach(clearWatch)
    writeStorage(WATCHES, [])
  },

  /** The altitude of a place; 0 when nobody knows it. */
  async getHighly({ longitude, latitude }: { longitude: number; latitude: number }) {
    const place = { app_id: String(config.aiAppId), lng: longitude, lat: latitude, radius: '0' }
    const reply = await plainPost<{ altitude: number }>('altitude/getData', place).catch(() => undefined)
    return reply?.data.altitude ?? 0
  },
}
