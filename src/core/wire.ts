/** Ids may come as numbers or as text, and addresses hold them as text: compare with `sameId`. */
export type WireId = string | number

export const sameId = (a: WireId | null | undefined, b: WireId | null | undefined): boolean =>
  a !== null && a !== undefined && String(a) === String(b)

/** Numbers of the wire may come as text; `toNumber` reads them. */
export type WireNumber = number | string
