import { beforeEach, expect, test } from 'vitest'
import { timeToTimestamp } from '@/core/values/dates'
import { clearStorage, writeStorage } from '@/platform/storage'
import { BLANK_RACE, endReasonOf, raceOf } from './race'

const race = (game_start_time: string) =>
  raceOf({ ...BLANK_RACE, match_id: 6, player_id: 2, distance: 10, game_start_time })

beforeEach(clearStorage)

test('forgets that a runner has finished if the race is moved to another day', () => {
  race('2026-12-24 09:00').takeFinish()
  expect(endReasonOf(race('2026-12-24 10:00'))).toBe('已完赛')
  expect(endReasonOf(race('2026-12-25 09:00'))).toBe('')
  race('2026-12-24 09:00').write('isQuit', true)
  expect(endReasonOf(race('2026-12-25 09:00'))).toBe('已退赛')
})

test.each([
  ['10.00', '2026-12-24 10:10', '已完赛'],
  ['10.00', '2026-12-17 10:10', ''],
  ['4.20', '2026-12-24 10:10', ''],
])(
  'uses a finish stored by an older app version only if it matches the race: %s km on %s',
  (distance, end, expected) => {
    writeStorage('distanceNum 6/2', distance)
    writeStorage('endedAt 6/2', timeToTimestamp(end))
    expect(endReasonOf(race('2026-12-24 09:00'))).toBe(expected)
  },
)
