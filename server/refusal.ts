/** Thrown to refuse a request. `msg` is shown to the user. */
export class Refusal extends Error {
  constructor(
    readonly msg: string,
    readonly code: number,
    readonly data: unknown,
  ) {
    super(msg)
  }
}

/** Refuses a request. It throws, so any function that an endpoint calls can do it. */
export function refuse(msg: string, { code = 0, data = null }: { code?: number; data?: unknown } = {}): never {
  throw new Refusal(msg, code, data)
}
