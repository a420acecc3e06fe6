import type { Point } from './geometry'

/** Reads a place that servers send as latitude and longitude, in a text or a list. Undefined if it isn't one. */
export function readPlace(place: unknown): Point | undefined {
  const parts = typeof place === 'string' ? place.split(',') : Array.isArray(place) ? (place as unknown[]) : []
  const [latitude, longitude] = parts.map(Number)
  return latitude && longitude ? { latitude, longitude } : undefined
}
