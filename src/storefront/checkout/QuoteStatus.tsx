/*
 * Turns the state of a delivery quote into one message: nothing, a spinner, the reason for a
 * failure, or the fee with its distance and time. The live region stays mounted around the
 * changing message, so that screen readers notice the change.
 */
import { formatAmount, formatCount, formatUsd } from '@/core/format'
import { getBackendErrorMessage } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { Notice } from '@/ui/Badge'
import { Spinner } from '@/ui/Spinner'
import type { useDeliveryQuote } from './useDeliveryQuote'

/** What a delivery costs, as far as that is known. Read aloud, as it changes while the buyer is typing. */
export const QuoteStatus = (quoted: ReturnType<typeof useDeliveryQuote>) => (
  <div role="status" className="contents">
    <Cost {...quoted} />
  </div>
)

/**
 * Each state returns early, so the code after the last check deals with a quote that has arrived.
 */
function Cost({ state, quote, fee, error }: ReturnType<typeof useDeliveryQuote>) {
  if (state === 'none') return null
  if (state === 'asking') {
    return (
      <p className="flex items-center gap-3 text-soft">
        <Spinner className="size-4" />
        Calculando costo de delivery...
      </p>
    )
  }
  if (state === 'failed') {
    return (
      <Notice tone="bad">{getBackendErrorMessage(error, 'No se pudo cotizar el delivery')}</Notice>
    )
  }
  // Rounded to whole minutes: 1000 seconds show as 17, and under 30 seconds give 0, which is left
  // out. The time appears only beside a distance.
  const minutes = Math.round(toNumber(quote?.duration_seconds) / 60)
  return (
    <Notice tone="good" title={`Costo de delivery: ${formatUsd(fee)} USD`}>
      {quote?.distance_km !== undefined && (
        <span className="text-note text-soft">
          Distancia: {formatAmount(quote.distance_km)} km
          {minutes > 0 && ` • ${formatCount(minutes)} min aprox.`}
        </span>
      )}
    </Notice>
  )
}
