import { useToday } from '@/core/dates/countdown'
import { dayOf } from '@/core/dates/dayRange'
import { formatSince, formatUsd } from '@/core/format'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasCashOpenClose } from '@/store/people/staffRights'
import { cx } from '@/ui/cx'
import type { Charge } from '../checkout/charge'
import type { Till } from '../screen/useTill'

/**
 * The question before the cash box is closed while a sale has no answer yet: its money is in the
 * drawer, but this shift wouldn't count it. A sale by QR puts no money there.
 */
const questionBeforeClosing = (open: Charge | undefined): string | null =>
  open && !open.qrFires
    ? `La venta de ${formatUsd(open.total)} quedó sin respuesta, y este cierre no la contaría. ¿Cerrar la caja sin confirmarla?`
    : null

export function CashLine({
  till: { store, cash, checkout, dialogs },
  isFolded,
}: {
  till: Till
  /** Hides "Cerrar caja": in a folded order it lies right above "Pagar", and is easily pressed by mistake. */
  isFolded: boolean
}) {
  const staff = useStoreStaff(store.slug).data
  const { isOpen, isLoading, isChanging, openedAt } = cash
  const today = useToday()
  // A box that was left open on another day says since when: it adds today's sales to that shift.
  const isFromBefore = openedAt && dayOf(openedAt) !== dayOf(today)
  const open = isFromBefore ? `Caja abierta desde ${formatSince(openedAt, today)}` : 'Caja abierta'
  const close = () => {
    const question = questionBeforeClosing(checkout.open)
    if (!question || window.confirm(question)) cash.close()
  }
  return (
    <div className="flex items-center gap-1.5 text-note">
      <span className={cx('size-2 rounded-full', isOpen ? 'bg-good' : 'bg-bad')} />
      <span className={isOpen ? 'text-good' : 'text-soft'}>
        {isLoading ? 'Caja: cargando...' : isOpen ? open : 'Caja cerrada'}
      </span>
      <button
        type="button"
        hidden={isFolded && isOpen}
        disabled={!hasCashOpenClose(staff) || isChanging || isLoading}
        onClick={() => (isOpen ? close() : dialogs.open('openCash'))}
        className="-my-1.5 px-2 py-1.5 font-semibold text-soft hover:text-ink hover:underline disabled:opacity-50"
      >
        {isChanging ? 'Procesando...' : isOpen ? 'Cerrar caja' : 'Abrir caja'}
      </button>
    </div>
  )
}
