/*
 * Shows the state of the cash box on a card, which opens the whole day close in a dialog. One call
 * of `useDayClose` serves both, so the dialog gets the very figures that the card shows. Whether
 * the dialog is open goes back into that hook and decides if the day's orders are read.
 */
import { ChevronRight } from 'lucide-react'
import { formatCount, formatDate, formatTime, formatUsd } from '@/core/format'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { DashboardTabProps } from '@/store/dashboard'
import { CardButton } from '@/ui/Card'
import { hasFailed } from '@/ui/lists/Loaded'
import { useDayClose } from './useDayClose'

/**
 * The import resolves to a module, so the named export is picked out of it here.
 */
const DayCloseModal = lazyPart(() => import('./DayCloseModal').then((m) => m.DayCloseModal))

/** The day close in three lines, with the button that opens all of it. */
export function CashCard({ dashboard }: DashboardTabProps) {
  const dialogs = useDialogPile<{ dayClose: void }>()
  // Passing true all the time would read up to 200 orders just to draw the card.
  const { close, lists } = useDayClose(dashboard, dialogs.isOpen('dayClose'))
  // `totals` is undefined until the first read succeeds. If a later one fails, the old figures
  // stay and only the last line of the card changes.
  const { start, end, totals } = close.data ?? {}
  return (
    <>
      <CardButton
        onClick={() => dialogs.open('dayClose')}
        className="flex min-h-44 flex-col gap-1 bg-linear-to-br from-accent/20 to-transparent to-70%"
      >
        <span className="flex items-center gap-2 font-bold">
          <span className="size-2 rounded-full bg-good motion-safe:animate-pulse" />
          Estado de caja
          <ChevronRight className="ml-auto size-5 text-soft" />
        </span>
        {totals ? (
          <>
            <span className="text-note text-soft">
              {formatDate(start)} · Carga: {formatTime(end)}
            </span>
            <span className="mt-auto text-figure wrap-anywhere">
              {formatUsd(totals.total_sales_usdt)}
            </span>
            <span className="text-soft">
              {formatCount(totals.order_count_completed)} liquidadas ·{' '}
              {formatCount(totals.order_count_cancelled)} anuladas
            </span>
            <span className="text-note text-soft">
              {close.isError ? 'No se pudo actualizar.' : 'PDF e informe detallado disponibles'}
            </span>
          </>
        ) : (
          <span className="my-auto text-soft">
            {hasFailed(close) ? 'No se pudo cargar el cierre del día.' : 'Sincronizando cierre...'}
          </span>
        )}
      </CardButton>
      <PiledDialog of={dialogs} name="dayClose">
        {(control) => <DayCloseModal {...control} {...{ dashboard, close, lists }} />}
      </PiledDialog>
    </>
  )
}
