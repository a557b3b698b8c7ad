import type { Request } from 'express'
import { refuse } from '../server/refusal.ts'
import type { StoredUser } from '../server/world.ts'

/** A request that administrators decide: a purchase or a withdrawal of Fires. */
interface Reviewed {
  id: string
  user_id: string
  status: string
  created_at: string
}

/**
 * The requests in one state: open ones oldest first, as a page may hold only the first of them;
 * decided ones by their last decision.
 */
export function inState<Row extends Reviewed>(
  rows: readonly Row[],
  { status = 'all' }: Request['query'],
  decidedAt: (row: Row) => string | null | undefined,
): Row[] {
  const timeOf = (row: Row) => Date.parse(decidedAt(row) ?? row.created_at)
  const listed = rows.filter((row) => status === 'all' || row.status === status)
  if (status === 'all') return listed
  const latestFirst = listed.toSorted((one, other) => timeOf(other) - timeOf(one))
  return status === 'pending' ? latestFirst.toReversed() : latestFirst
}

/**
 * A request that isn't decided yet, or a refusal that names who has decided it. Nobody can decide
 * about their own.
 */
export function undecided<Row extends Reviewed>(
  rows: readonly Row[],
  id: string,
  reviewer: StoredUser,
  what: string,
  deciderOf: (row: Row) => string | null | undefined,
): Row {
  const row = rows.find((one) => one.id === id) ?? refuse(404, `No encontramos ${what}`)
  if (row.user_id === reviewer.id)
    return refuse(409, 'Otra persona debe decidir sobre tu solicitud')
  if (row.status === 'pending') return row
  const verb = row.status === 'rejected' ? 'rechazó' : 'aprobó'
  return refuse(409, `${deciderOf(row) ?? 'El sistema'} ya ${verb} ${what}`)
}

/** The last warning about each request: its reader and text, and the notes at that time. */
const readWarnings = new WeakMap<Reviewed, { read: string; written: string }>()

/**
 * Refuses with a warning until the reviewer has written new notes after reading it: old notes, or a
 * second press, don't answer it.
 */
export function heed(
  row: Reviewed,
  reviewer: StoredUser,
  notes: string,
  warning: string | null,
): void {
  if (!warning) return
  const read = `${reviewer.id}: ${warning}`
  const written = notes.trim()
  const last = readWarnings.get(row)
  if (written && last?.read === read && last.written !== written) return
  readWarnings.set(row, { read, written })
  refuse(409, warning)
}
