import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { useSettled } from '@/core/screens/useSettled'
import { hasFailed } from '@/ui/lists/Loaded'
import { marketQueries } from '../queries'
import type { ProductSearchHit } from '../records'

const PAUSE_MS = 400
const NONE: ProductSearchHit[] = []

export const isSearchable = (text: string) => text.trim().length >= 2

/** The products for a text, once typing pauses. If a search fails, the last hits stay. */
export function useProductSearch(text: string) {
  const asked = useSettled(text, PAUSE_MS)
  const read = useQuery({ ...marketQueries.search(asked), enabled: isSearchable(asked) })
  const [hits, setHits] = useState(NONE)
  const answer = isSearchable(asked) ? read.data : NONE
  if (answer && answer !== hits) setHits(answer)

  const { error } = read
  useEffect(() => {
    if (error) logFailure('Search error:', error)
  }, [error])

  // "Nothing found" is said only of a text that was searched for.
  const isSearching = read.isLoading || (asked !== text && hits.length === 0)
  return { hits, isSearching, failed: hasFailed(read) ? read : null }
}
