import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { statusOf } from './failures'
import { appQueryClient } from './queryClient'

/** Puts a read into the cache before its screen is there. A failure is the screen's to tell. */
export async function readAhead<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data | undefined> {
  try {
    return await appQueryClient.fetchQuery(query)
  } catch (error) {
    // The session turned out to be over: a screen that visitors may see reads it anew as one.
    if (statusOf(error) === 401) void appQueryClient.invalidateQueries({ queryKey: query.queryKey })
    return undefined
  }
}
