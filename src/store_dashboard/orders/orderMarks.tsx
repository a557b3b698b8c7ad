/*
 * Gives the small marks that show how an order's delivery stands, and the path to its invoice. The
 * chip turns the transport state into a word and a colour through one table, and the photos become
 * thumbnails that open the full picture in a new tab. Both components take the same props, so a
 * caller can switch them to the small form alike.
 */
import { displayText } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { safeHref } from '@/core/links/sitePaths'
import type { Order } from '@/store/orders/orderRecords'
import { Badge, type Tone } from '@/ui/Badge'
import { cx } from '@/ui/cx'

/** The address of an order's invoice. Opened from the desk, its way back leads there. */
export const invoicePathOf = (slug: string, { invoice_number }: Order): string | null =>
  invoice_number ? `${paths.invoice(slug, invoice_number)}?from=reports` : null

/**
 * The third entry is needed only where the text is too long for the small chip; without it the
 * first one is used in both sizes.
 */
const DELIVERY_STATES: Record<string, [text: string, tone: Tone, shortText?: string]> = {
  open: ['buscando', 'neutral'],
  accepted: ['en camino', 'accent'],
  arrived_at_store: ['en tienda', 'accent'],
  picked_up: ['recogido', 'accent'],
  delivered_pending: ['entregado (pend.)', 'warning', 'entregado'],
  completed: ['completado', 'good'],
  cancelled: ['cancelado', 'bad'],
}

interface MarkProps {
  order: Order
  /** Smaller, for the history. */
  isSmall?: boolean
}

export function DeliveryChip({ order: { transport_status: state }, isSmall }: MarkProps) {
  if (!state) return null
  // A state that the table lacks is shown by its own text in a neutral tone, so a new one still
  // appears. For delivered_pending the small chip reads "D: entregado" and the large one
  // "Delivery: entregado (pend.)".
  const [text, tone, shortText = text] = DELIVERY_STATES[state] ?? [displayText(state), 'neutral']
  return <Badge tone={tone}>{isSmall ? `D: ${shortText}` : `Delivery: ${text}`}</Badge>
}

/** The driver's photos of pickup and delivery. */
export function DeliveryPhotos({ order, isSmall }: MarkProps) {
  // The marks are also the React keys, so they must differ. An entry without an href renders
  // nothing, and the same checked address serves both the link and the image.
  const photos = [
    { mark: 'P', name: 'Foto de la recogida', href: safeHref(mediaUrl(order.pickup_photo_url)) },
    { mark: 'D', name: 'Foto de la entrega', href: safeHref(mediaUrl(order.delivery_photo_url)) },
  ]
  return photos.map(
    ({ mark, name, href }) =>
      href && (
        <a key={mark} href={href} target="_blank" rel="noreferrer" className="relative shrink-0">
          <img
            src={href}
            alt={name}
            loading="lazy"
            className={cx('rounded-md object-cover', isSmall ? 'size-6' : 'size-10')}
          />
          <span
            aria-hidden
            className="absolute -right-1 -bottom-1 grid size-3.5 place-items-center rounded-full bg-ink text-[0.5625rem] leading-none font-bold text-panel"
          >
            {mark}
          </span>
        </a>
      ),
  )
}
