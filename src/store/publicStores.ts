import { http } from '@/core/net/http'
import type { WireId } from '@/core/wire'

/** One store of the public list. */
export interface PublicStoreSummary {
  id?: WireId
  slug: string
  name?: string
  description?: string | null
  city?: string | null
  logo_url?: string | null
  logo_thumb_url?: string | null
  cover_url?: string | null
  cover_thumb_url?: string | null
  updated_at?: string
  can_do_delivery?: boolean
}

type Listing = { stores?: PublicStoreSummary[] }

/** The back end answers with a bare list when it is asked for pages, and otherwise wraps it. */
export async function readPublicStores(
  params: { limit: number; offset?: number; global_only?: boolean },
  signal?: AbortSignal,
): Promise<PublicStoreSummary[]> {
  const answer = await http.get<PublicStoreSummary[] | (Listing & { data?: Listing })>(
    '/api/store/public-list',
    { params, signal },
  )
  return Array.isArray(answer) ? answer : (answer.stores ?? answer.data?.stores ?? [])
}

const PAGE_SIZE = 200

/** Reads page after page until there are enough, or one brings nothing new: some back ends ignore the page. */
export async function readStoresUntil(
  areEnough: (stores: PublicStoreSummary[]) => boolean,
  signal?: AbortSignal,
): Promise<PublicStoreSummary[]> {
  const found = new Map<string, PublicStoreSummary>()
  for (;;) {
    const known = found.size
    const page = await readPublicStores({ limit: PAGE_SIZE, offset: known || undefined }, signal)
    for (const store of page) found.set(store.slug, store)
    const stores = [...found.values()]
    if (areEnough(stores) || page.length < PAGE_SIZE || found.size === known) return stores
  }
}
