import { logFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'

/** A place in the back end's directory: a sector, parish, municipality or city. */
export interface LocationSearchResult {
  location_id: string | number
  location_name: string
  parish?: string | null
  municipality?: string | null
  city?: string | null
  state: string
  country: string
  full_text: string
}

const REST_MS = 400
export const FEWEST_CHARACTERS = 2

/**
 * Looks a typed text up once its typing has paused. The returned function cancels the search, even
 * when its answer is already on the way. A search that fails leaves the places found before.
 */
export function searchDirectory(
  text: string,
  {
    onFound,
    onLoading,
  }: {
    onFound: (places: LocationSearchResult[]) => void
    onLoading: (isLoading: boolean) => void
  },
): () => void {
  if (text.length < FEWEST_CHARACTERS) return () => undefined
  const search = new AbortController()
  const { signal } = search
  const lookUp = async () => {
    onLoading(true)
    try {
      const { results } = await http.get<{ results?: LocationSearchResult[] }>(
        '/api/locations/search',
        { params: { q: text }, signal },
      )
      if (!signal.aborted) onFound(results ?? [])
    } catch (error) {
      if (!signal.aborted) logFailure('Error fetching locations:', error)
    }
    onLoading(false)
  }
  const timer = setTimeout(() => void lookUp(), REST_MS)
  return () => {
    clearTimeout(timer)
    search.abort()
  }
}
