import { HttpFailure } from '@/platform/http'

/** What the main server answers. Some endpoints send the code as text. */
export interface Reply<Data = unknown> {
  code: number | string
  /** For the user. */
  msg: string
  data: Data
}

/** One page of a list. */
export interface Paged<Row> {
  data: Row[]
  total: number
  current_page: number
  last_page: number
}

export const accepted = (reply: { code: number | string }) => Number(reply.code) === 1

/** The session has lapsed. */
export const isSignedOut = (reply: unknown) =>
  typeof reply === 'object' && !!reply && 'code' in reply && Number(reply.code) === 401

/** A call was held back or came to nothing, and the user knows as much as they need to. */
export class NoReply extends Error {
  override name = 'NoReply'
}

/** A page that waits for the servers need not catch these: they end its script and nobody has to hear of it. */
export const isQuiet = (error: unknown) => error instanceof NoReply || error instanceof HttpFailure
