import type { Point } from './geometry'

/** Reads a place that the servers write as latitude and longitude, as a text or as a list. What is none is left out. */
export function readPlace(place: unknown): Point | undefined {
  const parts = typeof place === 'string' ? place.split(',') : Array.isArray(place) ? (place as unknown[]) : []
  const [latitude, longitude] = parts.map(Number)
  return latitude && longitude ? { latitude, longitude } : undefined
}
