import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'

/**
 * The back end's current data, past the cache, for a record that is sent whole. It doesn't go into
 * the cache: a form would take it for the read after its save, and show the old values again.
 */
export async function storedNow<Data, Key extends QueryKey>({
  queryKey,
  queryFn,
  meta,
}: FetchQueryOptions<Data, Error, Data, Key>): Promise<Data> {
  if (typeof queryFn !== 'function') throw new TypeError('The query has no queryFn')
  // The query cache would resolve a cancelled read to the old data, which would say that a write
  // never happened. So this read has a signal of its own, which never aborts.
  const { signal } = new AbortController()
  return queryFn({ client: appQueryClient, queryKey, signal, meta })
}

/**
 * A list's row as it is stored now. Changes are laid over it and sent with its other fields: an old
 * page would otherwise undo what another device has saved.
 */
export const rowNow = async <Row extends { id: WireId }, Key extends QueryKey>(
  list: FetchQueryOptions<Row[], Error, Row[], Key>,
  shown: Row,
): Promise<Row> => (await storedNow(list)).find(({ id }) => sameId(id, shown.id)) ?? shown

/** A query's current data: never from the cache, and without waiting for a network. */
export async function readNow<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data> {
  const { queryKey } = query
  const data = await storedNow(query)
  // A read under way may have begun before the write, so its answer is dropped.
  await appQueryClient.cancelQueries({ queryKey, exact: true })
  appQueryClient.setQueryData<Data>(queryKey, () => data)
  return data
}
