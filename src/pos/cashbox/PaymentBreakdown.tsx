import { formatAmount } from '@/core/format'
import type { CashSession } from '@/store/money/cashRecords'
import { paymentMethodOf } from '@/store/money/paymentMethods'
import { Figures } from '@/ui/Figures'

/** A method that the application doesn't know reads as it came. */
const methodName = (key: string) => paymentMethodOf(key)?.label ?? key

/** What a shift has collected by each method: what must lie in the drawer, apart from what came otherwise. */
export function PaymentBreakdown({
  session,
}: {
  session: Pick<CashSession, 'payment_breakdown'> | undefined
}) {
  const breakdown = Object.entries(session?.payment_breakdown ?? {})
  return (
    <>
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
    </>
  )
}
