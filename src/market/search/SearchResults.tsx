/*
 * Shows the outcome of a product search: the hits as rows, otherwise a read failure, otherwise a
 * sentence that nothing matched the text. Both inputs come from useProductSearch, and a pressed
 * row hands its own hit to onOpen.
 */
import { nameAmong } from '@/store/people/staffMemberships'
import { ReadFailure } from '@/ui/lists/Loaded'
import type { ProductSearchHit } from '../records'
import { MarketSearchRow } from './MarketSearchRow'
import type { useProductSearch } from './useProductSearch'

export function SearchResults({
  text,
  hits,
  failed,
  onOpen,
}: Pick<ReturnType<typeof useProductSearch>, 'hits' | 'failed'> & {
  text: string
  onOpen: (hit: ProductSearchHit) => void
}) {
  // Hits win over a failure: after a failed search the hook still holds the last hits, and these
  // stay on screen.
  if (hits.length > 0) {
    return (
      <ul aria-label="Productos encontrados" className="divide-y divide-line">
        {hits.map((hit) => (
          <MarketSearchRow
            key={hit.id}
            hit={hit}
            storeName={nameAmong(hits, hit)}
            onOpen={() => onOpen(hit)}
          />
        ))}
      </ul>
    )
  }
  if (failed) return <ReadFailure read={failed} failure="No pudimos buscar los productos" />
  return (
    <p role="status" className="p-6 text-center wrap-anywhere whitespace-pre-wrap text-soft">
      No encontramos productos que coincidan con "{text}"
    </p>
  )
}
