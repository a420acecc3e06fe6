export interface Socket {
  /** What is sent before the socket is open goes out as soon as it is. */
  send(text: string): void
  close(): void
}

/** Opens a socket. `close` is heard once, when the other side or the network ended it or it never opened. */
export function openSocket(
  url: string,
  heard: { open?(): void; message?(text: string): void; close?(): void },
): Socket {
  const address = new URL(url, location.href)
  address.protocol = address.protocol.replace('http', 'ws')
  const socket = new WebSocket(address)
  let early: string[] = []
  const patience = setTimeout(() => socket.close(), 60_000)

  socket.onopen = () => {
    clearTimeout(patience)
    for (const text of early) socket.send(text)
    early = []
    heard.open?.()
  }
  socket.onmessage = ({ data }) => heard.message?.(String(data))
  socket.onclose = () => {
    clearTimeout(patience)
    heard.close?.()
  }

  return {
    send(text) {
      if (socket.readyState === WebSocket.CONNECTING) early.push(text)
      else if (socket.readyState === WebSocket.OPEN) socket.send(text)
    },
    close() {
      clearTimeout(patience)
      socket.onclose = null
      socket.onmessage = null
      socket.close()
    },
  }
}
