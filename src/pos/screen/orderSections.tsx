/*
 * Draws what surrounds the order's lines: its heading, the last invoice, the desk tools and the
 * bar with the total. The parts that depend on the sale subscribe to it with `useSale`, so they
 * follow the counter, and presses lead back into the till, which opens dialogs or starts the
 * payment. The F8 and F9 shown on buttons are only labels: `useTill` listens for the keys and
 * applies its own conditions to them.
 */
import { Calculator, ClipboardList, Printer, ReceiptText } from 'lucide-react'
import type { ReactNode } from 'react'
import { countOf, formatAmount, formatCount, formatInvoiceNumber, formatUsd } from '@/core/format'
import { isRestaurant } from '@/store/storeTraits'
import { Badge } from '@/ui/Badge'
import { Button, type ButtonProps } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { CashLine } from '../cashbox/CashLine'
import { unitsIn } from '../sale/cart'
import { tableOf, totalOf, useSale, useSaleRates } from '../sale/sale'
import { spokenPrice } from '../sale/spokenPrice'
import type { Till } from './useTill'
import { useWaitingOrders } from './useWaitingOrders'

/**
 * Hides a part of the order while a name is typed on a small phone: the keyboard leaves no room
 * for both. Held sideways, the whole order scrolls instead.
 */
export const GIVES_WAY =
  '[@media(height<26rem)_and_(max-aspect-ratio:5/3)]:group-has-[input:focus]/order:hidden'

/**
 * When folded, `low:contents` removes the outer box, so the heading and `children` become items of
 * the surrounding layout. The padding of that box goes with it, which is why the inner one brings
 * its own `low:pl-4`. The table's badge needs both a restaurant and a table.
 */
export function OrderHead({
  till,
  isFolded = false,
  children,
}: {
  till: Till
  isFolded?: boolean
  children: ReactNode
}) {
  const table = tableOf(useSale(till.counter))
  return (
    <div
      className={cx(
        'flex items-center justify-between gap-3 px-4 pt-3 pb-1',
        isFolded && 'low:contents',
      )}
    >
      <div className={cx(isFolded && 'low:pl-4 low:max-sm:hidden')}>
        {/* `active:` makes this area respond to presses: otherwise a phone gives them to
            the button beside it. */}
        <div className="relative flex items-center gap-2 active:cursor-default">
          <h2 className="text-section">Orden Actual</h2>
          {isRestaurant(till.store) && table && <Badge tone="accent">{table}</Badge>}
        </div>
        <CashLine {...{ till, isFolded }} />
      </div>
      {children}
    </div>
  )
}

/** Shown between two sales: the change for the one just paid, and its ticket. */
export function LastInvoice({ till }: { till: Till }) {
  const { counter, dialogs, lastSale, changeDue } = till
  const { cart } = useSale(counter)
  // After a reload the last sale is known only if its change was still kept, because `useLastSale`
  // restores it from there.
  const number = lastSale?.invoice_number
  // Lines in the cart normally hide this part, but not while change is due: a payment may leave
  // lines behind, and `useLastSale` clears the change itself once the next order begins. With
  // invoice 120 and one line, it is hidden without change and shown with it.
  if (!number || (cart.length > 0 && !changeDue)) return null
  // The change is converted at the rates stored with its charge, not at the current ones, so the
  // amount stays what the customer was told. The dollar amount is added only if those rates
  // include bolívares.
  return (
    <div className="my-2 flex items-center gap-3">
      {changeDue && (
        <p className="text-note whitespace-nowrap text-soft">
          Cambio{' '}
          <b className="block text-section text-ink">
            {spokenPrice(changeDue.change, changeDue.rates)}
          </b>
          {changeDue.rates.bs !== null && formatUsd(changeDue.change)}
        </p>
      )}
      <Button
        look="quiet"
        className="flex-1"
        icon={<Printer />}
        aria-keyshortcuts="F8"
        onClick={() => dialogs.open('invoice', number)}
      >
        Factura #{formatInvoiceNumber(number)}
        <KeyHint name="F8" />
      </Button>
    </div>
  )
}

/**
 * Hidden from screen readers, because the buttons already announce the key through
 * `aria-keyshortcuts`.
 */
const KeyHint = ({ name }: { name: string }) => (
  <kbd
    aria-hidden
    className="rounded-md border border-current px-1 font-[inherit] text-note max-lg:hidden"
  >
    {name}
  </kbd>
)

/**
 * `className` is taken out of the props so that it adds to the classes here. The rest is spread
 * last, so a caller can still override `look` or `size`.
 */
export const Tool = ({ className, ...props }: ButtonProps) => (
  <Button
    look="quiet"
    size="small"
    className={cx('shrink-0 px-3! whitespace-nowrap', className)}
    {...props}
  />
)

/** The tools that don't belong to the sale in progress. */
export function DeskTools({ till }: { till: Till }) {
  const { dialogs } = till
  const { waiting, newOnes } = useWaitingOrders(till)
  const hasNewOrders = newOnes > 0
  return (
    <>
      <Tool icon={<Calculator />} onClick={() => dialogs.open('quote')}>
        Cotización
      </Tool>
      <Tool icon={<ReceiptText />} onClick={() => dialogs.open('invoiceHistory')}>
        Ver facturas recientes
      </Tool>
      <Tool
        icon={<ClipboardList className={cx(hasNewOrders && 'motion-safe:animate-pulse')} />}
        className={cx(hasNewOrders && 'border-good! text-good! shadow-[0_0_12px_-2px] shadow-good')}
        onClick={() => {
          // Replaces the seen ids with those waiting now, so orders that were accepted drop out.
          // If a and b wait and only a was seen, one is new. After this press none is, until c
          // arrives and counts as one.
          till.setSeenOrders(waiting.map(({ id }) => id))
          dialogs.open('activeOrders')
        }}
      >
        Pedidos activos
        {hasNewOrders && <span className="sr-only"> (hay nuevos)</span>}
      </Tool>
    </>
  )
}

/**
 * Only an empty cart disables the button. With a closed box it stays usable, since `openPayment`
 * then leads to the dialog that opens it. While the box is still loading the label is already
 * "Pagar", so it doesn't first ask for a box that may be open.
 */
export function PayBar({ till, isDetailed }: { till: Till; isDetailed: boolean }) {
  const sale = useSale(till.counter)
  const rates = useSaleRates(till.counter)
  const total = totalOf(sale)
  const units = unitsIn(sale.cart)
  // A missing rate leaves `false` in the list, which the filter removes before joining. A total of
  // 12 at 100 Fires per dollar gives 1200 Fires.
  const others = [
    rates.bs !== null && `≈ ${formatAmount(total)} USD`,
    rates.fires !== null && `${formatCount(total * rates.fires)} Fires`,
  ].filter(Boolean)
  // Without details, the units stand beside "Total" unless there are none. `replace` with a string
  // changes only the first space, so a long price can still wrap at a later one.
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 pt-1 pb-3 lg:flex-col lg:items-stretch lg:pt-2 lg:pb-4">
      <p className="grid max-w-full flex-1 text-note text-soft lg:grid-cols-[auto_1fr] lg:items-baseline">
        {isDetailed
          ? 'Total a cobrar'
          : `Total${units > 0 ? ` • ${countOf(units, 'artículo')}` : ''}`}
        <b className="text-title wrap-break-word text-ink lg:text-right lg:text-figure">
          {spokenPrice(total, rates).replace(' ', '\u00A0')}
        </b>
        {isDetailed && <span className="lg:col-span-2 lg:text-right">{others.join(' • ')}</span>}
      </p>
      <Button
        aria-keyshortcuts="F9"
        disabled={sale.cart.length === 0}
        onClick={till.openPayment}
        className="ml-auto min-h-13 min-w-32 text-section lg:ml-0"
      >
        {till.cash.isOpen || till.cash.isLoading ? 'Pagar' : 'Abrir caja'}
        <KeyHint name="F9" />
      </Button>
    </div>
  )
}
