import type { Request } from 'express'
import { refuse } from '../server/refusal.ts'
import type { StoredUser } from '../server/world.ts'

/** What somebody asked for, and administrators decide about: Fires that were bought, or are to be paid out. */
interface Reviewed {
  id: string
  user_id: string
  status: string
  created_at: string
}

/**
 * The requests in one state. Those that wait come oldest first, since a page may hold only the first
 * of them; the decided ones begin with the last decision.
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

/** The first decision counts, and whoever comes second reads who made it. Nobody judges their own. */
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

/** The last warning about a request, who has read it, and what they had written by then. */
const readWarnings = new WeakMap<Reviewed, { read: string; written: string }>()

/** Only what is written after a warning answers it: "Verificada" is a habit, and so is a second press. */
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
