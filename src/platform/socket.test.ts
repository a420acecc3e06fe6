import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { connectSocket } from './socket'

/** Stands in for the browser's `WebSocket`. As with a real one, it can look open although the server is gone. */
class Line extends EventTarget {
  static readonly OPEN = 1
  readyState = 0
  onopen?: () => void
  onmessage?: (frame: { data: string }) => void
  onclose?: () => void
  send = vi.fn()
  close = vi.fn()
  constructor() {
    super()
    lines.push(this)
  }
  open() {
    this.readyState = Line.OPEN
    this.onopen?.()
  }
}
let lines: Line[]
const heard = { open: vi.fn(), message: vi.fn(), lost: vi.fn() }
let connection: ReturnType<typeof connectSocket>

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  vi.stubGlobal('WebSocket', Line)
  lines = []
  connection = connectSocket('/talk', heard)
})
afterEach(() => {
  connection.close()
  vi.unstubAllGlobals()
})

test('reconnects after longer and longer pauses, but at once if the user is waiting for the connection', () => {
  for (const pause of [1000, 2000, 4000]) {
    const { length } = lines
    lines.at(-1)!.onclose!()
    vi.advanceTimersByTime(pause - 1)
    expect(lines).toHaveLength(length)
    vi.advanceTimersByTime(1)
    expect(lines).toHaveLength(length + 1)
  }
  lines[3].open()
  lines[3].onmessage!({ data: 'hello' })
  lines[3].onclose!()
  vi.advanceTimersByTime(1000)
  expect(lines).toHaveLength(5)

  lines[4].onclose!()
  connection.hurry()
  connection.hurry()
  expect(lines).toHaveLength(6)
  connection.close()
  vi.advanceTimersByTime(600_000)
  expect(lines).toHaveLength(6)
})

test('reconnects if messages get no reply, even if the connection looks open', () => {
  lines[0].open()
  vi.advanceTimersByTime(600_000)
  connection.send('Are you there?')
  lines[0].onmessage!({ data: 'yes' })
  vi.advanceTimersByTime(600_000)
  expect(lines).toHaveLength(1)

  for (let tries = 0; tries < 9; tries++) {
    connection.send('Are you there?')
    vi.advanceTimersByTime(1500)
  }
  expect([lines.length, heard.lost.mock.calls.length, lines[0].close.mock.calls.length]).toEqual([2, 1, 1])
  lines[1].open()
  expect(heard.open).toHaveBeenCalledTimes(2)
})

test('replaces the connection when the phone comes back online, unless the app itself has closed it', () => {
  lines[0].open()
  dispatchEvent(new Event('online'))
  expect([lines.length, heard.lost.mock.calls.length]).toEqual([2, 1])
  connection.close()
  dispatchEvent(new Event('online'))
  expect(lines).toHaveLength(2)
})
