/*
 * Holds the dialogs at both ends of a shift: one takes the starting amounts and opens the cash
 * box, the other sums the shift up after closing. The opening amounts go from a kept form through
 * parsePosAmount to the cash box, and only a success closes the dialog and clears the form. The
 * summary keeps its closing in shownClosing while it is open and removes it when dismissed.
 * Whether either is open is up to the caller, through the control props.
 */
import { useEffect } from 'react'
import { formatAmount, formatCount } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import type { CashClosing } from '@/store/money/cashRecords'
import type { CashBox } from '@/store/money/useCashBox'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasCashOpenClose } from '@/store/people/staffRights'
import type { Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { parsePosAmount } from '../checkout/payment'
import { PaymentBreakdown } from './PaymentBreakdown'
import { shownClosing } from './shownClosing'

/**
 * The form is kept under the store's id, so amounts typed for one store don't turn up in another's
 * dialog. They last an hour.
 */
export function OpenCashDialog({
  store,
  cash,
  ...control
}: DialogControl & { store: Store; cash: CashBox }) {
  // Undefined until the staff record is read. The warning about the role waits for it, so that a
  // cashier who may open the box doesn't see it flash by.
  const { data: staff } = useStoreStaff(store.slug)
  // Kept while typed: cashiers count with the phone's calculator, and a cheap phone drops the page then.
  const form = useKeptForm({
    keptAs: `open-cash:${store.id}`,
    lastsMs: AN_HOUR_MS,
    isOpen: control.isOpen,
    initial: { usdt: '', bs: '', fires: '', tron: '' },
    dropsWork: true,
    // The fields hold text while they are typed, and each is parsed only here. The form's own
    // values stay as the cashier wrote them, also after a failed attempt.
    send: async ({ usdt, bs, fires, tron }): Promise<false> => {
      const balance = {
        usdt: parsePosAmount(usdt),
        bs: parsePosAmount(bs),
        fires: parsePosAmount(fires),
        tron: parsePosAmount(tron),
      }
      // The answer decides what happens to the dialog: after a failure it stays open with its
      // amounts, ready to be sent again. Closing or resetting before the answer would make the
      // cashier type the count once more.
      if (await cash.open(balance)) {
        control.onClose()
        form.reset()
      }
      // No amounts are kept as saved: the next shift counts its own money.
      return false
    },
  })
  // Amounts that were typed and left are also dropped when a colleague has opened the box.
  if (cash.isOpen && !control.isOpen && form.isChanged) form.reset()
  return (
    <Dialog {...control} title="Abrir caja" isBusy={form.isSending}>
      <Form form={form}>
        {/* Cashiers without the right to open the box get here, too, by "Pagar". */}
        {staff && !hasCashOpenClose(staff) && (
          <Notice tone="warning">
            Tu rol no abre la caja. Pídeselo a quien la abre o a quien administra la tienda, y
            vuelve a cobrar.
          </Notice>
        )}
        <p className="text-soft">
          Ingresa el monto de inicio en caja. Este monto es la base y{' '}
          <b className="text-ink">no se contabiliza como ventas del día</b>.
        </p>
        <div className="grid grid-cols-2 gap-3">
          <MoneyField isCompact label="Monto inicio USD" sign="$" {...form.field('usdt')} />
          <MoneyField isCompact label="Monto inicio Bs" sign="Bs" {...form.field('bs')} />
          <MoneyField
            isCompact
            label="Monto inicio Fuegos"
            sign="🔥"
            decimals={0}
            placeholder="0"
            {...form.field('fires')}
          />
          <MoneyField isCompact label="Monto inicio TRON" sign="$" {...form.field('tron')} />
        </div>
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={control.onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>
            {form.isSending ? 'Abriendo caja...' : 'Confirmar apertura'}
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}

/**
 * Draws a closing with whatever parts it has: the session's balances and totals and the summary
 * are read by optional chaining, so a missing one reaches the formatters as undefined and doesn't
 * break the dialog.
 */
export function CashCloseSummaryDialog({
  storeId,
  closing,
  ...control
}: DialogControl & { storeId: WireId; closing: CashClosing }) {
  const { session, summary } = closing
  // Taken out because the rest props form a new object on each render. An effect that depended on
  // that object would clear and rewrite the kept closing every time.
  const { isOpen } = control
  // The cleanup runs on dismissal, on unmounting and before the effect runs again for another
  // closing; then null is written first and the new closing right after. It holds the store id of
  // its own run, so a change of store clears the former store's entry. A page that the phone drops
  // runs no cleanup, which is why the closing is still there afterwards.
  useEffect(() => {
    if (!isOpen) return
    shownClosing(storeId).write(closing)
    return () => shownClosing(storeId).write(null)
  }, [isOpen, storeId, closing])
  // Only shown in its own column: no figure on this dialog adds the opening balance to the sales.
  const opening = session?.opening_balance
  return (
    <Dialog
      {...control}
      width="wide"
      ignoresBackdrop
      title="Cierre de caja"
      note="Resumen del lote de caja desde la apertura hasta el momento del cierre."
    >
      <div className="grid gap-3 sm:grid-cols-2">
        <Column
          title="Monto de inicio"
          figures={{
            USD: formatAmount(opening?.usdt),
            Bs: formatAmount(opening?.bs),
            Fuegos: formatCount(opening?.fires),
            TRON: formatAmount(opening?.tron),
          }}
        />
        <Column
          title="Ventas del turno"
          figures={{
            'Total ventas (USD)': formatAmount(session?.closing_totals?.usdt),
            Órdenes: formatCount(summary?.order_count),
            'Artículos vendidos': formatCount(summary?.items_sold),
            'Comisión plataforma (USD)': formatAmount(summary?.commission_usdt),
          }}
        />
      </div>
      <div className="my-4 grid gap-2">
        <PaymentBreakdown {...{ storeId, session }} />
      </div>
      <p className="text-note text-soft">
        El monto de inicio se usa como base y no se suma a las ventas del turno. Las ventas listadas
        arriba corresponden solo a las órdenes confirmadas durante la sesión de caja.
      </p>
      <DialogActions>
        <Button onClick={control.onClose}>Cerrar resumen</Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * The rows appear in the order in which the caller writes the figures. Their names double as React
 * keys, which works because an object can't hold the same name twice.
 */
const Column = ({ title, figures }: { title: string; figures: Record<string, string> }) => (
  <section aria-label={title} className="rounded-card bg-raised p-4">
    <h3 className="mb-2 text-section">{title}</h3>
    <dl className="grid gap-1">
      {Object.entries(figures).map(([name, figure]) => (
        <div key={name} className="flex justify-between gap-3">
          <dt className="text-soft">{name}</dt>
          <dd className="font-semibold">{figure}</dd>
        </div>
      ))}
    </dl>
  </section>
)
