/** A "no" in the words that the user reads. */
export class Refusal extends Error {
  constructor(
    readonly msg: string,
    readonly code: number,
    readonly data: unknown,
  ) {
    super(msg)
  }
}

/** Records refuse what can't be, and endpoints pass it on. */
export function refuse(msg: string, { code = 0, data = null }: { code?: number; data?: unknown } = {}): never {
  throw new Refusal(msg, code, data)
}
