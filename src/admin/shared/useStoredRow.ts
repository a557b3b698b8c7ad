import { type FetchQueryOptions, type QueryKey, useQuery } from '@tanstack/react-query'
import { sameId, type WireId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'

/**
 * Stops a save if a colleague has changed the record meanwhile: the whole form is sent, and would put the
 * old values back. Untouched fields already show the new values.
 */
export function refuseIfChanged(shown: unknown, stored: unknown): void {
  if (JSON.stringify(shown) === JSON.stringify(stored)) return
  throw new Error(
    'Otra persona cambió estos datos mientras tanto. Ya los ves al día: revísalos y guarda otra vez.',
  )
}

/** The current row of a list, for the `useStoredForm` of the dialog that edits it. */
export function useStoredRow<Row extends { id: WireId }, Values, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
  /** Undefined for a new row. */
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
