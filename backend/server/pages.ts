import { toNumber } from '@/core/numbers'

/** The rows that a call's `limit` and `offset` ask for. */
export function pageOf<Row>(rows: readonly Row[], query: Record<string, unknown>): Row[] {
  const start = toNumber(query.offset)
  return rows.slice(start, start + (toNumber(query.limit) || 50))
}
