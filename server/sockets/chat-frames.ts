/** The frames of the chat connection. Each is a JSON text. */

export interface ChatMessage {
  id: number
  /** A message to a user or shop, a notice, one from customer service, or a message that has been recalled. */
  type: 'chat' | 'system' | 'service' | 'sys'
  to_id: number
  /** The sender. */
  form: { id: number; avatar: string; name: string }
  message?: { type: string; content: unknown }
  /** A notice has this instead of `message`. */
  msg?: { type: 'text'; text: string }
  /** Unix seconds. */
  createtime: number
}

/** Frames from the app. Races use the same address, so `classAndAction` says that a frame belongs to the chat. */
export type ChatFrameToServer =
  /** The first frame of every connection, with the client id of an earlier one if there was one. */
  | { classAndAction: 'Chat::connect'; data: { token: string; client_id?: string } }
  /**
   * If no reply arrives, the app sends the message again, with the same id and time. The server only counts it once.
   */
  | { classAndAction: 'Chat::send'; data: ChatMessage }

export type ChatFrameToApp =
  /** The reply to `Chat::connect`, the first frame of a connection. */
  | { client_id: string }
  /** A message for the user, or one that they have sent from another phone. */
  | { message: ChatMessage }
  /** The server has received this message. */
  | { taken: Pick<ChatMessage, 'id' | 'to_id'> }
