import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'

/** A store's name and logo, for screens that need no more of it. */
export interface StoreBranding {
  id: string
  slug?: string
  name?: string
  logo_url?: string | null
  updated_at?: string
}

export const storeBrandingQuery = (slug: string | undefined) =>
  queryOptions({
    queryKey: ['layout-store-branding', slug],
    enabled: Boolean(slug),
    queryFn: async ({ signal }) =>
      (await http.get<{ store?: StoreBranding }>(apiPath`/api/store/public/${slug!}`, { signal }))
        .store ?? null,
    staleTime: 300_000,
  })
