/** Ends a call with a status and a body that says why. */
export class Refusal extends Error {
  readonly body: Record<string, unknown>

  constructor(
    readonly status: number,
    error: string,
    fields: Record<string, unknown> = {},
  ) {
    super(error)
    this.body = { error, ...fields }
  }
}

export function refuse(status: number, error: string, fields?: Record<string, unknown>): never {
  throw new Refusal(status, error, fields)
}
