/*
 * Draws one of the seller's own posts as a list item, with its photo, price, moderation state and
 * figures, and buttons to edit and delete it. It keeps no state: both buttons only call back to
 * the parent, which does the work.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { formatCount, formatDate } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { Badge } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'
import { Photo } from '@/ui/Photo'
import type { GarageSaleProduct } from '../garageRecords'
import { priceText, typeName } from './listings'

export function GarageSalePostCard({
  post,
  canDelete,
  onEdit,
  onDelete,
}: {
  post: GarageSaleProduct
  /**
   * Disables only the delete button; editing stays possible.
   */
  canDelete: boolean
  onEdit: () => void
  onDelete: () => void
}) {
  // The community's name comes first. Without one, the place is taken from `links`, where the
  // entry titled `location_address` carries it in `url`: an entry with «Calle 5» there shows «📍
  // Calle 5». With neither, the line is left out.
  const place =
    post.community_name || post.links?.find(({ title }) => title === 'location_address')?.url
  // Only pending and rejected posts get a badge, and services show no stock.
  return (
    <li className="flex min-w-0 flex-col rounded-card border border-line bg-panel">
      <div className="flex flex-1 gap-3 p-3">
        <Photo
          sources={[mediaUrl(post.image_url)]}
          sign="Sin imagen"
          className="size-28 shrink-0 rounded-field text-note"
        />
        <div className="min-w-0 text-note wrap-anywhere text-soft">
          <h3 className="line-clamp-2 text-body font-semibold text-ink">{post.name}</h3>
          <p className="mb-1 text-section text-ink">{priceText(post.price_usdt)}</p>
          {post.moderation_status === 'pending' && <Badge tone="warning">En revisión</Badge>}
          {post.moderation_status === 'rejected' && <Badge tone="bad">Rechazada</Badge>}
          <p>Tipo: {typeName(post.product_type)}</p>
          {place && <p>📍 {place}</p>}
          {post.product_type !== 'service' && <p>Stock disponible: {formatCount(post.stock)}</p>}
        </div>
      </div>
      <div className="flex items-center gap-1 border-t border-line py-1 pr-2 pl-4 text-note text-faint">
        <span>Vistas: {formatCount(post.views)}</span>
        <span className="ml-3 flex-1">{formatDate(post.created_at)}</span>
        <IconButton
          isPlain
          label={`Editar ${post.name ?? ''}`}
          icon={<Pencil />}
          onClick={onEdit}
        />
        <IconButton
          isPlain
          label={`Eliminar ${post.name ?? ''}`}
          icon={<Trash2 />}
          disabled={!canDelete}
          onClick={onDelete}
        />
      </div>
    </li>
  )
}
