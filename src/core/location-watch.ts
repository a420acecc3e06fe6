import { events } from '@/platform/events'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { plainPost } from './ai-service'
import { config } from './config'

interface WatchOptions {
  /** Name of the event that brings every position. */
  key: string
  /** How old a position may be (ms). */
  time: number
  enableHighAccuracy: boolean | 'true' | 'false'
}

/** Data of the event. */
export interface Located {
  msg: { key: number; code: 1; data: Position }
}

/** Ids of this window's watches. Other windows of the app have watches with the same ids. */
const watchIds = new Set<number>()

export const locationWatch = {
  /** Begins to watch where the phone is. Each position comes as the event `key`. */
  runStart({ key, time, enableHighAccuracy }: WatchOptions) {
    const id = watchLocation({ maximumAge: time, highAccuracy: String(enableHighAccuracy) === 'true' }, data => {
      const located: Located = { msg: { key: id, code: 1, data } }
      events.emit(key, located)
    })
    watchIds.add(id)
  },

  /** Stops every watch of this window, whichever page started it. */
  clearLocation() {
    watchIds.forEach(clearWatch)
    watchIds.clear()
  },

  /** The altitude of a place; 0 when nobody knows it. */
  async getHighly({ longitude, latitude }: { longitude: number; latitude: number }) {
    const place = { app_id: String(config.aiAppId), lng: longitude, lat: latitude, radius: '0' }
    const reply = await plainPost<{ altitude: number }>('altitude/getData', place).catch(() => undefined)
    return reply?.data.altitude ?? 0
  },
}
