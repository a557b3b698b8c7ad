/*
 * Shows one closed session: its main figures, the payments by method and the notes, if there are
 * any. The sales figure comes from the session and the other two from the summary. The session
 * must be there, while its totals and the summary may be missing.
 */
import { formatCount, formatUsd } from '@/core/format'
import type { WireId } from '@/core/wire'
import type { CashClosing } from '@/store/money/cashRecords'
import { FigureCard } from '@/ui/FigureCard'
import { PaymentBreakdown } from '../cashbox/PaymentBreakdown'

export function ClosingDetail({
  storeId,
  closing: { session, summary },
}: {
  storeId: WireId
  closing: CashClosing
}) {
  return (
    <>
      <FigureCard
        figures={[
          { label: 'Ventas USD', value: formatUsd(session.closing_totals?.usdt) },
          { label: 'Tickets', value: formatCount(summary?.order_count) },
          { label: 'Comisión USD', value: formatUsd(summary?.commission_usdt) },
        ]}
      />
      <PaymentBreakdown {...{ storeId, session }} />
      {session.notes && (
        <>
          <h3 className="mt-2 font-semibold">Notas</h3>
          <p className="whitespace-pre-line wrap-anywhere text-soft">{session.notes}</p>
        </>
      )}
    </>
  )
}
