/** What travels over the chat connection: JSON texts, one a frame. */

export interface ChatMessage {
  id: number
  /** A user or a shop, a notice, customer service, a recalled message. */
  type: 'chat' | 'system' | 'service' | 'sys'
  to_id: number
  /** Who sends it. */
  form: { id: number; avatar: string; name: string }
  message?: { type: string; content: unknown }
  /** A notice has this instead of `message`. */
  msg?: { type: 'text'; text: string }
  /** Unix seconds. */
  createtime: number
}

/** The server knows by `classAndAction` whom a frame concerns: the races speak over the same address. */
export type ChatFrameToServer =
  /** First on every connection; a client id from an earlier one is kept. */
  | { classAndAction: 'Chat::connect'; data: { token: string; client_id?: string } }
  /** Comes again, number and time the same, when no answer has reached the phone: it counts once. */
  | { classAndAction: 'Chat::send'; data: ChatMessage }

export type ChatFrameToApp =
  /** Answers the first frame. */
  | { client_id: string }
  /** Whoever wrote it has it on their other phones, too. */
  | { message: ChatMessage }
  /** The server has what was sent. */
  | { taken: Pick<ChatMessage, 'id' | 'to_id'> }
