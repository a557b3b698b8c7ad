/*
 * Defines the one query through which the admin list and the saving code read changelog entries.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { ChangelogEntry } from '@/public_site/records'

/** All entries, drafts among them. */
export const changelogQuery = queryOptions({
  queryKey: ['admin-changelog'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ entries?: ChangelogEntry[] } | undefined>(
      '/api/admin/changelog',
      { signal },
    )
    // TanStack Query rejects undefined as data, so an absent body or list becomes [].
    return answer?.entries ?? []
  },
})
