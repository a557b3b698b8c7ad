import { type FetchQueryOptions, type QueryKey, useQuery } from '@tanstack/react-query'
import { sameId, type WireId } from '@/core/wire'
import { readNow } from '@/core/writes/useCheckedWrite'

/**
 * Ends a save before anything is sent, when somebody else changed the record meanwhile: the whole
 * form goes out, and would put the old values back. Its untouched fields show the new ones by then.
 */
export function refuseIfChanged(shown: unknown, stored: unknown): void {
  if (JSON.stringify(shown) === JSON.stringify(stored)) return
  throw new Error(
    'Otra persona cambió estos datos mientras tanto. Ya los ves al día: revísalos y guarda otra vez.',
  )
}

/** The row that a dialog edits, as the list has it now, for its `useStoredForm`. */
export function useStoredRow<Row extends { id: WireId }, Values, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
  /** None for a new one. */
  opened: Row | undefined,
  valuesOf: (row: Row | undefined) => Values,
) {
  const find = (rows: readonly Row[] | undefined) => rows?.find(({ id }) => sameId(id, opened?.id))
  const { data } = useQuery({ ...list, enabled: opened !== undefined })
  return {
    stored: valuesOf(find(data) ?? opened),
    readStored: async () => {
      const now = opened && find(await readNow(list))
      return now && valuesOf(now)
    },
  }
}
