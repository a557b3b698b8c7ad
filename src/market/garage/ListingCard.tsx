/*
 * Draws one lobby listing as a single button: photo, name, description, price, view count and a
 * badge with its type. It keeps no state and fetches no data; a click anywhere on it only calls
 * `onOpen`, so the parent decides what opens.
 */
import { Eye } from 'lucide-react'
import { formatCount } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { Badge } from '@/ui/Badge'
import { CardButton } from '@/ui/Card'
import { Photo } from '@/ui/Photo'
import type { CommunityLobbyListing } from '../garageRecords'
import { priceText, typeName } from './listings'

export function ListingCard({
  listing,
  onOpen,
}: {
  listing: CommunityLobbyListing
  onOpen: () => void
}) {
  // `product_type` may be missing. Then both the tone test and `typeName` fall through to the
  // product case, and the badge reads "Producto" in the accent tone. A null or empty description
  // shows "Sin descripción" instead.
  const { product_name, product_type, description } = listing
  return (
    <CardButton className="relative flex flex-col overflow-hidden p-0!" onClick={onOpen}>
      <Photo
        sources={[mediaUrl(listing.image_url), '/img/placeholder.png']}
        className="aspect-4/3 w-full"
      />
      <span className="flex w-full flex-1 flex-col gap-1 p-3">
        <span title={product_name} className="truncate font-semibold">
          {product_name}
        </span>
        <span title={description ?? undefined} className="line-clamp-2 text-note text-soft">
          {description || 'Sin descripción'}
        </span>
        <span className="mt-auto flex flex-wrap items-center justify-between gap-x-2 pt-1">
          <span className="text-section">{priceText(listing.price_usdt)}</span>
          <span className="flex items-center gap-1 text-note text-faint">
            <Eye role="img" aria-label="Vistas" className="size-4" />
            {formatCount(listing.views_count)}
          </span>
        </span>
      </span>
      <span className="absolute top-2 left-2 flex rounded-full bg-panel">
        <Badge tone={product_type === 'service' ? 'special' : 'accent'}>
          {typeName(product_type)}
        </Badge>
      </span>
    </CardButton>
  )
}
