/*
 * Sums up the basket's delivery in one row: a button whose words depend on whether a place is set,
 * and a cost that follows the state of the quote. It keeps no state, and choosing or removing a
 * place goes back to the caller.
 */
import { MapPin } from 'lucide-react'
import { formatUsd } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { Basket } from './basket'
import { QuoteStatus } from './QuoteStatus'

/** Where the order is delivered, what that costs so far, and the way to change it. */
export function DeliveryRow({
  basket: { place, quote, fee, deliveryLine },
  canDeliver,
  onChooseLocation,
  onRemove,
}: {
  basket: Basket
  /**
   * False blocks choosing a place, but one chosen earlier can still be removed.
   */
  canDeliver: boolean
  onChooseLocation: () => void
  onRemove: () => void
}) {
  // Words made of spaces alone count as no place.
  const hasPlace = place.words.trim() !== ''
  // A delivery line in the cart comes first, whatever the quote says: its price is already counted
  // there, so showing the fee would look like a second charge.
  const cost = () => {
    if (deliveryLine) return 'Incluido en carrito'
    if (quote.state === 'asking') return '...'
    return quote.state === 'ready' ? `+${formatUsd(fee)}` : '--'
  }
  return (
    <>
      <div className="flex items-center justify-between gap-3">
        <span className="flex min-w-0 items-center gap-2">
          <button
            type="button"
            disabled={!canDeliver}
            title={canDeliver ? undefined : 'Delivery no disponible: saldo insuficiente en tienda'}
            onClick={onChooseLocation}
            className="flex min-h-11 items-center gap-1.5 text-left font-semibold text-accent disabled:text-faint"
          >
            <MapPin className="size-4 shrink-0" />
            {hasPlace ? 'Cambiar ubicación de envío' : 'Agregar ubicación de envío'}
          </button>
          {!canDeliver && <Badge>No disponible</Badge>}
        </span>
        <span className="text-right text-soft">{cost()}</span>
      </div>
      {quote.state === 'failed' && <QuoteStatus {...quote} />}
      {hasPlace && !deliveryLine && (
        <Button look="plain" size="small" className="-ml-4 justify-self-start" onClick={onRemove}>
          Quitar delivery
        </Button>
      )}
    </>
  )
}
