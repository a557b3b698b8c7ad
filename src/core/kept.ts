import { toNumber } from './numbers'
import { readStoredJson, type StorageArea } from './storage'
import { isRecord, type WireId } from './wire'

/**
 * What a device keeps outlasts many releases: it may lack what came since, or call it otherwise. A shape
 * makes today's value of it, and throws `Unreadable` where nothing can be made of it.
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
// The back end's ids and amounts come as numbers or as texts, and are kept as they came.
export const asText: Shape<string> = (kept) => text(Number.isFinite(kept) ? String(kept) : kept)
export const asNumber: Shape<number> = (kept) => number(toNumber(kept, undefined))
export const asId = only(
  (kept): kept is WireId => typeof kept === 'string' || Number.isFinite(kept),
)
export const oneOf = <T extends string>(...values: readonly T[]) =>
  only((kept): kept is T => values.includes(kept as T))
/** A record that holds only what may be missing. */
export const anyRecord = only(isRecord)

/** Takes `instead` for what is missing or makes no sense. */
export const or =
  <T, Instead>(shape: Shape<T>, instead: Instead): Shape<T | Instead> =>
  (kept) =>
    attempt(
      () => shape(kept),
      () => instead,
    )

/** Rows that make no sense any more are dropped; the others stay. */
export const rowsOf =
  <Row>(row: Shape<Row>): Shape<Row[]> =>
  (kept) =>
    only(Array.isArray)(kept).flatMap((one: unknown) =>
      attempt(() => [row(one)], tellDropped('a row')),
    )

type NeededOf<T> = { [Name in keyof T]-?: object extends Pick<T, Name> ? never : Name }[keyof T]

/**
 * A record that is worth nothing without some of its fields, such as a price: each field that today's code
 * relies on has its shape. The others stay as they are.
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

/** A record of the back end's. Only its `id` is sure, as in the back end's own answers. */
export const wireRecord =
  <T extends { id: WireId }>(): Shape<T> =>
  (kept) =>
    record<{ id: WireId }>({ id: asId })(kept) as T

/**
 * A record that is filled up from an `example`, such as an empty form: also within its own records. Never
 * for a price, a quantity or an amount that isn't typed: a missing one would read as 0.
 */
export const like =
  <T extends object>(example: T): Shape<T> =>
  (kept) =>
    kept === undefined ? example : (filledUp(anyRecord(kept), example) as T)

const isAlike = (a: unknown, b: unknown) =>
  typeof a === typeof b && Array.isArray(a) === Array.isArray(b)

function filledUp(kept: unknown, example: unknown): unknown {
  // Whatever stands in the place of nothing is another release's to know.
  if (example === null || example === undefined) return kept ?? example
  if (kept === null || !isAlike(kept, example)) return example
  if (!isRecord(kept)) return kept
  const fields = Object.entries(example).map(([name, value]) => [name, filledUp(kept[name], value)])
  return { ...kept, ...Object.fromEntries(fields) }
}

/** What was typed into a form that begins with `fields`, as far as it still has such a field. */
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
 * Carries over what earlier releases called otherwise: `{ bs: 'bs_transfer' }`. A tab that still runs one
 * goes on writing the old names, so they are never taken out.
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
/** By its name alone: these records hold identity papers, photos and addresses. */
const tellDropped =
  (name: string) =>
  ({ message }: Unreadable): [] => {
    const words = `Dropped ${name} that an earlier release had kept (${message})`
    if (!told.has(words)) console.warn(words)
    told.add(words)
    return []
  }

/** What is kept under `key`, in today's shape. Null without any, or where it makes no sense any more. */
export function readKept<T>(key: string, shape: Shape<T>, area?: StorageArea): T | null {
  const kept = readStoredJson(key, area)
  if (kept === null) return null
  const [value = null] = attempt((): [T?] => [shape(kept)], tellDropped(key))
  return value
}
