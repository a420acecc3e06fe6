export interface Connection {
  /** Does nothing while there is no connection. */
  send(text: string): void
  /** Connects at once, without waiting for the next try: for when the user is waiting. */
  hurry(): void
  close(): void
}

const OPEN_TIMEOUT_MS = 60_000
const REPLY_TIMEOUT_MS = 9000
const FIRST_PAUSE_MS = 1000
const LONGEST_PAUSE_MS = 30_000

/**
 * Keeps a connection open until `close`: if it breaks, connects again, and calls `open` each time. A dead connection
 * may look open for hours. As the servers reply to every message, it is given up if no reply comes. It is also replaced
 * whenever the phone comes back online.
 */
export function connectSocket(
  url: string,
  heard: { open(): void; message(text: string): void; lost?(): void },
): Connection {
  const address = new URL(url, location.href)
  address.protocol = address.protocol.replace('http', 'ws')
  let socket: WebSocket | undefined
  let pause = FIRST_PAUSE_MS
  /**
   * This timer limits the time for opening the connection or for a reply. After a failure, it runs until the next try.
   */
  let timer: ReturnType<typeof setTimeout> | undefined

  function rest() {
    clearTimeout(timer)
    timer = undefined
  }

  function connect() {
    rest()
    socket = new WebSocket(address)
    socket.onopen = () => {
      rest()
      heard.open()
    }
    socket.onmessage = ({ data }) => {
      rest()
      pause = FIRST_PAUSE_MS
      heard.message(String(data))
    }
    socket.onclose = lose
    timer = setTimeout(lose, OPEN_TIMEOUT_MS)
  }

  function drop() {
    rest()
    if (!socket) return
    Object.assign(socket, { onopen: null, onmessage: null, onclose: null })
    socket.close()
    socket = undefined
    heard.lost?.()
  }

  function lose() {
    drop()
    timer = setTimeout(connect, pause)
    pause = Math.min(pause * 2, LONGEST_PAUSE_MS)
  }

  function renew() {
    drop()
    pause = FIRST_PAUSE_MS
    connect()
  }

  addEventListener('online', renew)
  connect()
  return {
    send(text) {
      if (socket?.readyState !== WebSocket.OPEN) return
      socket.send(text)
      // A slow network gets more time with every try.
      timer ??= setTimeout(lose, REPLY_TIMEOUT_MS + pause)
    },
    hurry() {
      if (!socket) renew()
    },
    close() {
      removeEventListener('online', renew)
      drop()
    },
  }
}
