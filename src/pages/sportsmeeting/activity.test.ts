import { expect, test } from 'vitest'
import { timeToTimestamp } from '@/core/values/dates'
import { stateAt, timeLeft } from './period'
import { puzzlePage } from './puzzle'

const times = {
  star_time: '2026-01-05 09:00:00',
  end_time: '2026-01-10 18:00:00',
  lottery_time: '2026-01-12 12:00:00',
}

test.each([
  ['2026-01-05 08:59:59', 'early', 'early'],
  ['2026-01-05 09:00:00', 'early', 'early'],
  ['2026-01-05 09:00:01', 'detail', 'index'],
  ['2026-01-10 18:00:00', 'early', 'early'],
  ['2026-01-11 00:00:00', 'detail', 'missed'],
  ['2026-01-12 12:00:01', 'prize', 'missed'],
])('at %s, a puzzle opens the page "%s" for participants and the page "%s" for others', (time, withCards, without) => {
  const now = timeToTimestamp(time)
  expect(puzzlePage({ ...times, selectSpell: 1 }, now)).toBe(withCards)
  expect(puzzlePage({ ...times, selectSpell: null }, now)).toBe(without)
})

test('shows an activity as running from its start time until its end time', () => {
  const period = { start_time: 1_800_000_000, end_time: '1800100000' }
  expect(
    [1_799_999_999, 1_800_000_000, 1_800_099_999, 1_800_100_000].map(time => stateAt(time * 1000, period)),
  ).toEqual(['coming', 'running', 'running', 'over'])
  expect(timeLeft(1_799_816_215_000, period)).toBe('2 天 03:03:05')
  expect(timeLeft(1_800_000_000_000, period)).toBe('1 天 03:46:40')
})
