import type { FetchQueryOptions, QueryKey } from '@tanstack/react-query'
import { statusOf } from './failures'
import { appQueryClient } from './queryClient'

/** Reads into the cache before the screen opens. A failure is left to that screen. */
export async function readAhead<Data, Key extends QueryKey>(
  query: FetchQueryOptions<Data, Error, Data, Key>,
): Promise<Data | undefined> {
  try {
    return await appQueryClient.fetchQuery(query)
  } catch (error) {
    // The session is over. The screen may be open to visitors, so it reads this again as one.
    if (statusOf(error) === 401) void appQueryClient.invalidateQueries({ queryKey: query.queryKey })
    return undefined
  }
}
