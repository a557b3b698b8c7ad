import { toNumber } from './numbers'
import { readStoredJson, type StorageArea } from './storage'
import { isRecord, type WireId } from './wire'

/**
 * Makes today's value of one that an earlier release has stored: fields may be missing, or have
 * other names. Throws `Unreadable` where that is impossible.
 */
export type Shape<T> = (kept: unknown) => T

class Unreadable extends Error {}

const only =
  <T>(isIt: (kept: unknown) => kept is T): Shape<T> =>
  (kept) => {
    if (isIt(kept)) return kept
    throw new Unreadable(kept === undefined ? 'missing' : 'of another kind')
  }

const text = only((kept) => typeof kept === 'string')
const number = only((kept): kept is number => Number.isFinite(kept))
// The back end's ids and amounts come as numbers or as texts, and are stored as they came.
export const asText: Shape<string> = (kept) => text(Number.isFinite(kept) ? String(kept) : kept)
export const asNumber: Shape<number> = (kept) => number(toNumber(kept, undefined))
export const asId = only(
  (kept): kept is WireId => typeof kept === 'string' || Number.isFinite(kept),
)
export const oneOf = <T extends string>(...values: readonly T[]) =>
  only((kept): kept is T => values.includes(kept as T))
/** A record without required fields. */
export const anyRecord = only(isRecord)
/** Any value, but not a missing one. */
export const present = only((kept): kept is any => kept !== undefined)

/** Gives `instead` for a value that is missing or unreadable. */
export const or =
  <T, Instead>(shape: Shape<T>, instead: Instead): Shape<T | Instead> =>
  (kept) =>
    attempt(
      () => shape(kept),
      () => instead,
    )

/** A list that is unreadable without one of its rows. */
export const allOf =
  <Row>(row: Shape<Row>): Shape<Row[]> =>
  (kept) =>
    only(Array.isArray)(kept).map(row)

/** A list without its unreadable rows. */
export const rowsOf =
  <Row>(row: Shape<Row>): Shape<Row[]> =>
  (kept) =>
    only(Array.isArray)(kept).flatMap((one: unknown) =>
      attempt(() => [row(one)], tellDropped('a row')),
    )

type NeededOf<T> = { [Name in keyof T]-?: object extends Pick<T, Name> ? never : Name }[keyof T]

/**
 * A record that is useless without some of its fields, such as a price: each required field has a
 * shape. The others stay as they are.
 */
export const record =
  <T extends object>(
    fields: { [Name in NeededOf<T>]: Shape<T[Name]> } & { [Name in keyof T]?: Shape<T[Name]> },
  ): Shape<T> =>
  (kept) => {
    const today = { ...anyRecord(kept) }
    for (const [name, shape] of Object.entries<Shape<unknown>>(fields)) {
      today[name] = attempt(
        () => shape(today[name]),
        ({ message }) => {
          throw new Unreadable(`${name}: ${message}`)
        },
      )
    }
    return today as T
  }

/** A record of the back end's: only these fields are required. */
export const wireRecord = <T extends object>(fields: {
  [Name in keyof T]?: Shape<T[Name]>
}): Shape<T> => record(fields as never)

/**
 * Fills in missing fields from an `example`, such as an empty form, also in records inside. Never
 * for prices, quantities or amounts that nobody has typed: a missing one would become 0.
 */
export const like =
  <T extends object>(example: T): Shape<T> =>
  (kept) =>
    kept === undefined ? example : (filledUp(anyRecord(kept), example) as T)

const isAlike = (a: unknown, b: unknown) =>
  typeof a === typeof b && Array.isArray(a) === Array.isArray(b)

function filledUp(kept: unknown, example: unknown): unknown {
  // Without an example for a value, any value will do.
  if (example === null || example === undefined) return kept ?? example
  if (kept === null || !isAlike(kept, example)) return example
  if (!isRecord(kept)) return kept
  const fields = Object.entries(example).map(([name, value]) => [name, filledUp(kept[name], value)])
  return { ...kept, ...Object.fromEntries(fields) }
}

/** The typed values of a form that begins with `fields`, without those that it no longer has. */
export const typedInto =
  <Values extends object>(fields: Values): Shape<Partial<Values>> =>
  (kept) => {
    const initial = fields as Record<string, unknown>
    const typed = Object.entries(anyRecord(kept)).filter(
      ([name, value]) =>
        name in initial && (initial[name] == null || isAlike(value, initial[name])),
    )
    return Object.fromEntries(typed) as Partial<Values>
  }

/**
 * Carries over fields that earlier releases named differently: `{ bs: 'bs_transfer' }`. An old tab
 * may still write the old names, so they stay listed forever.
 */
export const renamed =
  <T>(names: Record<string, string>, shape: Shape<T>): Shape<T> =>
  (kept) => {
    if (!isRecord(kept)) return shape(kept)
    const today = { ...kept }
    for (const [before, now] of Object.entries(names)) {
      if (before in today) today[now] ??= today[before]
      delete today[before]
    }
    return shape(today)
  }

function attempt<T, Otherwise>(read: () => T, otherwise: (error: Unreadable) => Otherwise) {
  try {
    return read()
  } catch (error) {
    if (error instanceof Unreadable) return otherwise(error)
    throw error
  }
}

const told = new Set<string>()
/** Names only the record: its content may be identity papers, photos or addresses. */
const tellDropped =
  (name: string) =>
  ({ message }: Unreadable): [] => {
    const words = `Dropped ${name} that an earlier release had kept (${message})`
    if (!told.has(words)) console.warn(words)
    told.add(words)
    return []
  }

/** The value stored under `key`, in today's shape; null if there is none, or it is unreadable. */
export function readKept<T>(key: string, shape: Shape<T>, area?: StorageArea): T | null {
  const kept = readStoredJson(key, area)
  if (kept === null) return null
  const [value = null] = attempt((): [T?] => [shape(kept)], tellDropped(key))
  return value
}
