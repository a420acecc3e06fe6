export interface Connection {
  /** Reaches nobody while there is no connection. */
  send(text: string): void
  /** Somebody waits: the next try begins at once. */
  hurry(): void
  close(): void
}

/** These are in ms. */
const OPENING = 60_000
const SILENCE = 9000
const FIRST_PAUSE = 1000
const LONGEST_PAUSE = 30_000

/**
 * Keeps a connection until `close`, however often it breaks; `open` is heard on each new one. One that is dead may look
 * open for hours. It shows in its silence, because the servers answer all that is said, and none is trusted that was
 * open before the network came back.
 */
export function keepSocket(
  url: string,
  heard: { open(): void; message(text: string): void; lost?(): void },
): Connection {
  const address = new URL(url, location.href)
  address.protocol = address.protocol.replace('http', 'ws')
  let socket: WebSocket | undefined
  let pause = FIRST_PAUSE
  /** For the connection to open, for an answer, or for the next try. */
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
      pause = FIRST_PAUSE
      heard.message(String(data))
    }
    socket.onclose = lose
    timer = setTimeout(lose, OPENING)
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
    pause = Math.min(pause * 2, LONGEST_PAUSE)
  }

  function renew() {
    drop()
    pause = FIRST_PAUSE
    connect()
  }

  addEventListener('online', renew)
  connect()
  return {
    send(text) {
      if (socket?.readyState !== WebSocket.OPEN) return
      socket.send(text)
      // A slow network gets more time with every try.
      timer ??= setTimeout(lose, SILENCE + pause)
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
