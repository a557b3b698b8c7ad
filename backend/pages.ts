/** The rows that a call's `limit` and `offset` ask for. */
export function pageOf<Row>(rows: Row[], query: Record<string, unknown>): Row[] {
  const offset = Number(query.offset ?? 0)
  return rows.slice(offset, offset + Number(query.limit ?? 50))
}
