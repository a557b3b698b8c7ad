/*
 * Builds the query for the groups of one kind and search. Its key starts with the shared key of
 * the kind, so refreshing by that prefix covers every search.
 */
import { queryOptions } from '@tanstack/react-query'
import { sharedKey } from '@/core/net/queryClient'
import { type MarketGroups, readGroups } from '../queries'

export type GroupKind = keyof MarketGroups

/** Begins the key of every search for a kind. */
export const GROUPS = {
  places: sharedKey('admin-places'),
  franchises: sharedKey('admin-franchises'),
}

export const groupsQuery = <Kind extends GroupKind>(kind: Kind, search: string) =>
  queryOptions({
    queryKey: [...GROUPS[kind], search],
    // An empty search is passed on as undefined, meaning no filter.
    queryFn: ({ signal }) => readGroups(kind, signal, search || undefined),
  })
