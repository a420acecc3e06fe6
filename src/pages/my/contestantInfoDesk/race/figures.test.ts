import { expect, test } from 'vitest'
import { addElevationChange, energyOf, readRaceTime, minutesOf, paceText, raceTimeAt, timeNow } from './figures'

const textAt = (hour: number, minute: number, second: number, later: number) =>
  Object.values(timeNow({ hour, minute, second, at: 0 }, later * 1000)).join(':')

test('the race clock runs on from the time that the servers sent', () => {
  expect([textAt(0, 5, 7, 1), textAt(0, 5, 7, 53), textAt(0, 59, 59, 1), textAt(99, 59, 0, 60)]).toEqual([
    '0:5:08',
    '0:06:00',
    '01:00:00',
    '100:00:00',
  ])
  expect(minutesOf({ hour: '0', minute: '27', second: '30', at: 0 }, 60_000)).toBe(28.5)
})

test('computes what the race clock showed at an earlier moment, such as the finish', () => {
  const heard = { hour: 1, minute: '02', second: 3, at: 600_000 }
  expect(minutesOf(raceTimeAt(heard, 480_000), 480_000)).toBe(60 + 3 / 60)
  expect(raceTimeAt(heard, 601_000)).toBe(heard)
})

test('uses the last known minutes or seconds if the servers send a race time without them', () => {
  const before = { hour: 1, minute: 2, second: 3, at: 0 }
  expect(readRaceTime({ hour: 0, second: -1 }, 2000, before)).toEqual({ hour: 0, minute: 2, second: '05', at: 2000 })
  expect(readRaceTime({ hour: 0, minute: null, second: 9 }, 2000)).toBeUndefined()
})

test.each([
  [27.5, 5, "5'30''"],
  [180, 1.5, "99'5''"],
  [26, 5, "5'12''"],
])('shows %d minutes for %d km as the pace %s', (minutes, kilometres, pace) => {
  expect(paceText(minutes, kilometres)).toBe(pace)
})

test('computes the burnt energy from the distance', () => expect([0, 5].map(energyOf)).toEqual([0, 311]))

test.each([
  [[10, 12], 0, 0],
  [[10, 12, 11, 15], 6, 1],
  [[10, NaN, 11, 15], 4, 0],
])('measured heights of %s m add %d m to the climb and %d m to the descent of a race', (heights, up, down) => {
  expect(addElevationChange({ up: 20, down: 30 }, heights)).toEqual({ up: 20 + up, down: 30 + down })
})
