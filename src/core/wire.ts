/** Ids may come as numbers or as text, and addresses hold them as text: compare with `sameId`. */
export type WireId = string | number

export const sameId = (a: WireId | null | undefined, b: WireId | null | undefined): boolean =>
  a !== null && a !== undefined && String(a) === String(b)

export const hasId = (ids: readonly WireId[] | null | undefined, id: WireId | undefined): boolean =>
  ids?.some((one) => sameId(one, id)) ?? false

/** Numbers of the wire may come as text; `toNumber` reads them. */
export type WireNumber = number | string

/** For what an old record may hold in any form: a list, a text, or nothing. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A list that may be missing, or something else in its place. */
export const listOf = <Row>(rows: readonly Row[] | object | string | null | undefined): Row[] =>
  Array.isArray(rows) ? rows : []
