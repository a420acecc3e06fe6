import { updateRunStats, type RunStats } from '@/core/runs/measuring'
import type { WorkoutGoal } from './goal'
import type { Run } from './run'
import { addPoint } from './track'

/** Fields of the server's reply with texts to read aloud, in this order. */
const SPOKEN_FIELDS = [
  'target_km',
  'target_time',
  'target_km_half',
  'km_one',
  'every_km_title',
  'target_time_half',
  'every_minutes',
] as const

/** The server's answer to a position. */
export interface CoordinateData extends RunStats, Partial<Record<(typeof SPOKEN_FIELDS)[number], string>> {
  /** The point to draw on the map; 0 if there is none. */
  lat: number | string
  lng: number | string
  is_broadcast?: number | string | boolean
}

/**
 * Texts to announce distances. They replace the servers' texts if the servers have measured only the latest part of the
 * run.
 */
function kilometreWords({ targetKey, targetTime }: WorkoutGoal, before: number, now: number) {
  const passes = (mark: number) => before < mark && now >= mark
  const goal = targetKey === 1 ? Number(targetTime) : Infinity
  const full = Math.floor(now)
  return {
    target_km: passes(goal) ? `恭喜您，已完成${goal}公里目标。` : '',
    target_km_half: passes(goal / 2) ? '距离目标已完成一半。' : '',
    km_one: passes(full) ? `您已运动${full}公里。` : '',
    every_km_title: '',
  }
}

/** Updates the run with the server's reply, and returns the text to read aloud. */
export function updateFigures(run: Run, data?: Partial<CoordinateData> | null): string {
  if (!data) return ''
  const before = Number(run.distanceNum)
  updateRunStats(run, data)
  const point = { latitude: Number(data.lat), longitude: Number(data.lng) }
  if (point.latitude && point.longitude) addPoint(run, point)
  const words = {
    ...(Number(data.is_broadcast) ? data : {}),
    ...(run.earlier.kilometres ? kilometreWords(run.goal, before, Number(run.distanceNum)) : {}),
  }
  return SPOKEN_FIELDS.map(name => words[name] ?? '').join('')
}
