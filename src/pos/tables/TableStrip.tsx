import { useQuery } from '@tanstack/react-query'
import { useRef, useTransition } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateConfirmDialog } from '@/core/screens/lateDialogs'
import { lazyPart } from '@/core/screens/lazyPart'
import { useKnownRates } from '@/store/money/useRates'
import type { Store } from '@/store/records'
import { cx } from '@/ui/cx'
import type { PaidTable } from '../sale/account'
import { without } from '../sale/cart'
import { type Counter, isApart, isOpenSale, type Sale, useSale } from '../sale/sale'
import { spokenPrice } from '../sale/spokenPrice'
import { hasUnsavedLines, isNewAtTable, takenOffBy, type Tables } from './Tables'
import { firstTableOf, tableLabelsOf, tableTotalsQuery } from './tableTabs'

const UnsavedTable = lazyPart(() => import('./UnsavedTable').then((m) => m.UnsavedTable))

const DOUBLE_TAP_MS = 400
const JOIN_QUESTION = (label: string) =>
  `¿Sumar esta factura a la cuenta de ${label}? Si no, apártala con «Factura adicional».`

/** Every table with what it owes. A tap goes to a table, a double tap clears the current one. */
export function TableStrip({
  store,
  counter,
  tables,
  open,
  setAside,
  onLeave,
}: {
  store: Store
  counter: Counter
  tables: Tables
  /** The sale whose charge has no answer yet. */
  open: PaidTable | undefined
  /** Keeps what a cleared table owed. */
  setAside: (cleared: Sale) => void
  onLeave: () => void
}) {
  const sale = useSale(counter)
  const rates = useKnownRates()
  const totals = useQuery(tableTotalsQuery(store.id)).data
  const questions = useDialogPile<{ leave: string; clear: void }>()
  const lastTap = useRef<{ label: string; at: number }>(null)
  const [isSaving, startSaving] = useTransition()

  const { cart, account, table_label } = sale
  // Customers without a table are rung up at the first one, and pay at once.
  const isWalkIn = table_label === firstTableOf(store) && account.lines.length === 0
  // Whether new lines are on no account yet: another till charges the guests without them.
  // Lines that were only taken out don't count, as one guest may pay a part.
  const isOnlyHere = !isApart(sale) && !isWalkIn && without(cart, account.lines).length > 0

  const onTableTap = (label: string, at: number) => {
    const isDouble = lastTap.current?.label === label && at - lastTap.current.at < DOUBLE_TAP_MS
    lastTap.current = isDouble ? null : { label, at }
    const isCurrent = label === sale.table_label
    const isForOthers = isCurrent && isNewAtTable(sale)
    if (!isCurrent) onLeave()
    if (isCurrent && isDouble) questions.open('clear')
    else if (tables.isOnTheWayTo(label)) return
    else if (!isCurrent && hasUnsavedLines(sale)) questions.open('leave', label)
    // A new order joins a table's account only after a question: the guests there pay for it, too.
    else if (!isForOthers || !totals?.[label] || window.confirm(JOIN_QUESTION(label)))
      void tables.load(label)
  }
  const saveAndGo = (label: string) =>
    startSaving(async () => {
      if (await tables.save()) await tables.load(label)
      questions.close('leave')
    })

  return (
    <>
      <div
        role="group"
        aria-label="Mesas"
        className="-mx-4 flex gap-2 overflow-x-auto px-4 max-lg:no-scrollbar lg:pb-1 lg:[scrollbar-width:thin]"
      >
        {tableLabelsOf(store, totals).map((label) => (
          <button
            key={label}
            type="button"
            aria-label={`${label}: ${spokenPrice(totals?.[label] ?? 0, rates)}`}
            aria-pressed={label === sale.table_label}
            // Lines that may have been paid must not be saved to the table again.
            disabled={isOpenSale(sale, open)}
            onClick={({ timeStamp }) => onTableTap(label, timeStamp)}
            className={cx(
              'min-h-11 shrink-0 touch-manipulation rounded-field border px-3 py-1 text-left leading-tight font-bold disabled:opacity-50',
              label === sale.table_label
                ? 'border-accent bg-accent/15'
                : 'border-line bg-raised hover:border-faint',
            )}
          >
            {label.replace('Mesa ', '')}
            <span
              className={cx(
                'block text-note',
                totals?.[label] ? 'font-semibold' : 'font-normal text-soft',
              )}
            >
              {spokenPrice(totals?.[label] ?? 0, rates)}
            </span>
          </button>
        ))}
      </div>
      {isOnlyHere && (
        <p className="text-note text-soft">Toca otra mesa para guardar lo nuevo en la cuenta.</p>
      )}
      <PiledDialog of={questions} name="leave">
        {(control, label) => (
          <UnsavedTable
            {...control}
            label={sale.table_label}
            warning={takenOffBy(sale)}
            isSaving={isSaving}
            onSave={() => saveAndGo(label)}
            onDrop={() => {
              control.onClose()
              void tables.load(label)
            }}
          />
        )}
      </PiledDialog>
      <PiledDialog of={questions} name="clear">
        {(control) => (
          <LateConfirmDialog
            {...control}
            title={sale.table_label}
            confirmLabel="Aceptar"
            isDangerous
            isBusy={isSaving}
            onConfirm={() =>
              startSaving(async () => {
                await tables.save({ clearAfterSave: true, setAside })
                control.onClose()
              })
            }
          >
            {sale.cart.length > 0
              ? '¿Guardar y limpiar esta mesa para una nueva cuenta?'
              : '¿Limpiar esta mesa para una nueva cuenta?'}
          </LateConfirmDialog>
        )}
      </PiledDialog>
    </>
  )
}
