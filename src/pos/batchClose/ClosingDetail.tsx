import { formatAmount, formatCount, formatUsd } from '@/core/format'
import type { CashClosing } from '@/store/money/cashRecords'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { FigureCard } from '@/ui/FigureCard'
import { Figures } from '@/ui/Figures'

/** A method that the application doesn't know reads as it came. */
const methodName = (key: string) => PAYMENT_METHODS.find(({ id }) => id === key)?.label ?? key

export function ClosingDetail({ closing: { session, summary } }: { closing: CashClosing }) {
  const breakdown = Object.entries(session.payment_breakdown ?? {})
  return (
    <>
      <FigureCard
        figures={[
          { label: 'Ventas USD', value: formatUsd(session.closing_totals?.usdt) },
          { label: 'Tickets', value: formatCount(summary?.order_count) },
          { label: 'Comisión USD', value: formatUsd(summary?.commission_usdt) },
        ]}
      />
      <h3 className="mt-2 font-semibold">Desglose de pagos</h3>
      {breakdown.length === 0 ? (
        <p className="text-soft">Sin desglose registrado.</p>
      ) : (
        <Figures
          figures={breakdown.map(([key, amount]) => ({
            label: methodName(key),
            value: formatAmount(amount),
          }))}
        />
      )}
      {session.notes && (
        <>
          <h3 className="mt-2 font-semibold">Notas</h3>
          <p className="whitespace-pre-line wrap-anywhere text-soft">{session.notes}</p>
        </>
      )}
    </>
  )
}
