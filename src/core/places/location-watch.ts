import { events } from '@/platform/events'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { postUnsigned } from '../api/ai-service'
import { config } from '../config'

interface WatchOptions {
  /** Name of the event that reports each position. */
  key: string
  /** Maximum age of a position (ms). */
  time: number
  enableHighAccuracy: boolean | 'true' | 'false'
}

/** Data of the event that reports a position. */
export interface LocatedEvent {
  msg: { key: number; code: 1; data: Position }
}

/**
 * Ids of the location watches that this window has started. Other windows of the app have watches with the same ids.
 */
const watchIds = new Set<number>()

export const locationWatch = {
  /** Starts to watch where the phone is. Each position is reported by the event `key`. */
  runStart({ key, time, enableHighAccuracy }: WatchOptions) {
    const id = watchLocation({ maximumAge: time, highAccuracy: String(enableHighAccuracy) === 'true' }, data => {
      const located: LocatedEvent = { msg: { key: id, code: 1, data } }
      events.emit(key, located)
    })
    watchIds.add(id)
  },

  /** Stops all location watches of this window, whichever page started them. */
  clearLocation() {
    watchIds.forEach(clearWatch)
    watchIds.clear()
  },

  /** Returns the altitude of a place; 0 if it can't be found out. */
  async getHighly({ longitude, latitude }: { longitude: number; latitude: number }) {
    const place = { app_id: String(config.aiAppId), lng: longitude, lat: latitude, radius: '0' }
    const reply = await postUnsigned<{ altitude: number }>('altitude/getData', place).catch(() => undefined)
    return reply?.data.altitude ?? 0
  },
}
