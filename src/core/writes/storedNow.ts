import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'

/**
 * What is stored by now, past the cache, for a record that travels whole. The screen doesn't show it:
 * a form would take this read for the one that follows its save, and show the old values again.
 */
export async function storedNow<Data, Key extends QueryKey>({
  queryKey,
  queryFn,
  meta,
}: FetchQueryOptions<Data, Error, Data, Key>): Promise<Data> {
  if (typeof queryFn !== 'function') throw new TypeError('The query has no queryFn')
  // A read of its own that is cancelled, by a second look or a closing screen, resolves to the old
  // data, and those would say that a write never happened.
  const { signal } = new AbortController()
  return queryFn({ client: appQueryClient, queryKey, signal, meta })
}

/**
 * A row of a list as it is stored by now. A change that carries untouched fields too is laid over it:
 * a page that is open since the morning would else undo what another device has saved.
 */
export const rowNow = async <Row extends { id: WireId }, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
  shown: Row,
): Promise<Row> => (await storedNow(list)).find(({ id }) => sameId(id, shown.id)) ?? shown
