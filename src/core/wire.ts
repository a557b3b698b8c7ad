/**
 * Ids come as numbers or as text, and addresses contain them as text: compare them with `sameId`.
 */
export type WireId = string | number

export const sameId = (a: WireId | null | undefined, b: WireId | null | undefined): boolean =>
  a !== null && a !== undefined && String(a) === String(b)

export const hasId = (ids: readonly WireId[] | null | undefined, id: WireId | undefined): boolean =>
  ids?.some((one) => sameId(one, id)) ?? false

/** A number from the back end, which may come as text; `toNumber` reads it. */
export type WireNumber = number | string

/** Whether a value is a record: old data may have a list, a text or nothing in its place. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A list of the back end's; empty when it is missing, or something else stands in its place. */
export const listOf = <Row>(rows: readonly Row[] | object | string | null | undefined): Row[] =>
  Array.isArray(rows) ? rows : []
