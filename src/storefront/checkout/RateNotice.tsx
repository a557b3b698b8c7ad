/*
 * Warns about exchange rates in order of urgency: a rate that couldn't be read comes first and
 * hides the notice that it has moved. Both depend on the currencies that the store displays.
 */
import { useTransition } from 'react'
import { formatAmount, formatBs, formatUsd } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { Payment } from './usePayment'
import type { PaymentRates } from './usePaymentRates'

/** What a buyer must know about the rates before sending money. */
export function RateNotice({
  payment: { rates, figures, displayCurrencies },
  paymentRates: { isUnread, hasMoved, renew },
}: {
  payment: Payment
  paymentRates: PaymentRates
}) {
  // Keeps the retry button busy while the transition that runs renew is pending.
  const [isReading, startReading] = useTransition()
  // Prices are in dollars, so a store that displays only usdt needs no rate and gets no warning.
  if (isUnread && displayCurrencies.some((currency) => currency !== 'usdt')) {
    return (
      <Notice tone="warning" title="Aún no tenemos la tasa de hoy">
        <p>Los montos en Bs y en Fuegos pueden estar mal. No transfieras todavía.</p>
        <Button
          look="quiet"
          size="small"
          className="mt-2"
          isBusy={isReading}
          onClick={() => startReading(renew)}
        >
          Reintentar
        </Button>
      </Notice>
    )
  }
  // A rate that moved doesn't matter while the amounts still cover the total.
  if (!hasMoved || figures.isComplete) return null
  // With 3 dollars remaining at 40 Bs each, the buyer reads that 120 Bs are missing.
  return (
    <Notice tone="warning" title="La tasa cambió">
      {displayCurrencies.includes('ves')
        ? `Ahora 1 USD ≈ ${formatAmount(rates.bs)} Bs. Faltan ${formatBs(figures.remaining * rates.bs)}.`
        : `Faltan ${formatUsd(figures.remaining)}.`}
    </Notice>
  )
}
