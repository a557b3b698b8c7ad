/*
 * Shows one invoice and offers the steps that its state allows: print, hand over, correct or void.
 * The invoice is read by its number, while the store's open orders are read separately and matched
 * to it by id. That matched order decides what is still due, whether the goods can be handed over
 * and whether a correction is refused. Voiding swaps the buttons for a question in the same
 * dialog; correcting hands the invoice to the till's counter.
 */
import { useQuery } from '@tanstack/react-query'
import { HandPlatter, Printer } from 'lucide-react'
import { useRef, useState } from 'react'
import {
  displayText,
  formatCount,
  formatInvoiceNumber,
  formatMoment,
  formatUsd,
} from '@/core/format'
import { publicOrigin } from '@/core/links/links'
import { paths } from '@/core/links/paths'
import { bcvRateOf, fiatQuery } from '@/core/money/fiat'
import { statusOf } from '@/core/net/failures'
import type { DialogControl } from '@/core/screens/dialogPile'
import { CustomerDetails } from '@/invoices/CustomerDetails'
import { InvoiceLines } from '@/invoices/InvoiceLines'
import { InvoiceTotals } from '@/invoices/InvoiceTotals'
import { printInvoice } from '@/invoices/printInvoice'
import { debtOf } from '@/store/orders/debts'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Invoice, Order } from '@/store/orders/orderRecords'
import {
  awaitsAcceptance,
  awaitsDeliveryCheck,
  correctionNote,
  buyerOf,
  hasDriver,
  isCancelled,
  nextOrderStatus,
} from '@/store/orders/orderStatus'
import { cashFromDriver, paymentsDue } from '@/store/orders/paymentsDue'
import { refundDue, refundOnVoid } from '@/store/orders/refunds'
import { useOrderSteps } from '@/store/orders/useOrderSteps'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { hasDocumentsManage } from '@/store/people/staffRights'
import { parseModifierColorFromName } from '@/store/products/colorNames'
import type { Product, Store } from '@/store/records'
import { isRestaurant } from '@/store/storeTraits'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import type { Till } from '../screen/useTill'
import { correctInvoice } from './correctInvoice'
import { VoidQuestion } from './VoidQuestion'

/**
 * Stands for a 404 answer as well as for an empty one, so that an unknown number reads differently
 * from a failed load.
 */
const NOT_FOUND = <NoRows>Factura no encontrada.</NoRows>
const RELOAD_QUESTION = '¿Cargar estos productos al carrito para modificar?'

/**
 * Decides whether the hand-over button is offered, which completes the order in one step.
 */
function isHandedOverNext(order: Order, store: Store): boolean {
  // An order with a driver ends at the store's desk, which counts the driver's cash.
  if (hasDriver(order)) return false
  const next = nextOrderStatus(order.status, isRestaurant(store))
  // An order that its buyer collects can be handed over without having been accepted first.
  const isCollected = order.type === 'pickup' && awaitsAcceptance(order) && !isRestaurant(store)
  // Either way is enough. A shop's pickup order that awaits acceptance qualifies whatever its next
  // status is; the same order in a restaurant qualifies only if its next status is `completed`.
  // `next` may be missing, and then only the first way counts.
  return isCollected || next?.status === 'completed'
}

/**
 * An invoice can't be corrected while its driver still has the buyer's cash: the new sale
 * counts as paid at the till, and nobody asks the driver for the money any more.
 */
function refusalToCorrect(order: Order | undefined): string {
  // The chain stops at the first condition that fails, and any falsy result becomes the empty
  // text, which means no refusal. An invoice without an open order therefore isn't refused here.
  const cash = order && awaitsDeliveryCheck(order) && cashFromDriver(order)
  return cash
    ? `Su transportista cobró ${cash}. Recíbelos y verifica la entrega en «Pedidos», en el panel de tu tienda, antes de modificar la factura.`
    : ''
}

export function InvoiceDetailModal({
  isOpen,
  onClose,
  till,
  products,
  invoiceNumber,
}: DialogControl & {
  till: Till
  products: readonly Product[]
  invoiceNumber: number
}) {
  const { store } = till
  // The spread query gets `enabled` on top, so nothing is fetched for this invoice until the
  // dialog is open.
  const reading = useQuery({
    ...orderQueries.sale(store.id, invoiceNumber),
    enabled: isOpen,
  })
  const { data: staff } = useStoreStaff(store.slug)
  // `open` stays undefined until the list has loaded. The debt below relies on telling that apart
  // from a loaded list that lacks this order.
  const { data: open } = useQuery(orderQueries.active(store.id))
  const steps = useOrderSteps(store.id)
  const [isVoiding, setIsVoiding] = useState(false)
  const sheet = useRef<HTMLDivElement>(null)

  const invoice = reading.data
  // Null while the invoice is loading and once it is cancelled. The buttons for voiding and
  // correcting, the correction note and the hint about whom to ask all hang on it.
  const standing = invoice && !isCancelled(invoice.status) ? invoice : null
  // The open order is a separate record of the same sale. Without a match, or before both reads
  // are in, it is undefined: nothing is due and no hand-over is offered.
  const order = open?.find(({ id }) => id === invoice?.id)
  const due = order ? paymentsDue(order) : []
  const isToBePaid = order?.payment_status === 'unpaid'
  // An order that was handed over unpaid is no longer in the list of open orders.
  const debt = invoice && open && !order ? debtOf(invoice) : 0
  // Collects the warnings in the order in which they are shown. Conditions that fail leave false
  // or null behind, which the filter drops, so the notice vanishes when no string remains. An open
  // order is described by its `due` texts and has a debt of 0 here; one that has left the open
  // list with 12.5 unpaid gets the single line «Por pagar» instead.
  const texts = [
    // Says that another invoice corrects this one: its cashier may have had no right to void
    // this one. For an unpaid order `due` says so already.
    standing && !isToBePaid && correctionNote(standing),
    ...due.map(({ text }) => text),
    debt > 0 && `Por pagar: ${formatUsd(debt)}`,
  ].filter((text) => typeof text === 'string')
  // Holding the order itself, not a flag, lets the button pass it on without another check. While
  // it is set, the print button turns quiet, so that handing over stands out.
  const toHandOver = order && isHandedOverNext(order, store) ? order : null
  // The step is wrapped in a function because it may have to wait: `withOpenBox` receives it as a
  // callback when at least one due payment comes with the goods. Otherwise it runs at once.
  const handOver = (given: Order) => {
    const complete = () => steps.step(given, 'completed')
    // Money that comes with the goods goes into the cash box, which must be open for it.
    if (due.some(({ comesWith }) => comesWith)) void till.withOpenBox(complete)
    else complete()
  }
  const shownNumber = formatInvoiceNumber(invoiceNumber)
  // Until the invoice has arrived, the title is only «Factura #» and the number, which is known
  // from the start. The same text heads the printed sheet, where the dialog's own heading is not
  // part of the printed element.
  const title = `${invoice?.store_name ? `${invoice.store_name} – ` : ''}Factura #${shownNumber}`
  const issued = invoice && `Emitida el ${formatMoment(invoice.created_at)}`
  // Prints the element that is on screen rather than a second rendering. Inside it, `print:hidden`
  // keeps the order's notes and the warnings off the paper, while the heading that is hidden on
  // screen appears there.
  const print = () =>
    printInvoice(invoice?.store_name, shownNumber, {
      paper: 'ticket',
      only: sheet.current,
      page: paths.invoice(store.slug, invoiceNumber),
    })

  return (
    <Dialog {...{ isOpen, onClose, title }} note={issued} width="wide">
      <div ref={sheet} className="@container grid grid-cols-1 gap-4">
        <div className="hidden text-center print:block">
          <p className="text-section">{title}</p>
          <p>{issued}</p>
        </div>
        {order?.notes && (
          <p className="font-medium wrap-anywhere whitespace-pre-line print:hidden">
            📝 {displayText(order.notes)}
          </p>
        )}
        {texts.length > 0 && (
          <div className="print:hidden">
            <Notice tone="warning">
              {texts.map((text) => (
                <p key={text} className="font-semibold wrap-anywhere">
                  {text}
                </p>
              ))}
            </Notice>
          </div>
        )}
        {statusOf(reading.error) === 404 ? (
          NOT_FOUND
        ) : (
          <Loaded
            read={reading}
            skeleton={<NoRows>Cargando factura...</NoRows>}
            failure="Error al cargar la factura."
          >
            {(found) => (found ? <InvoiceSheet invoice={found} slug={store.slug} /> : NOT_FOUND)}
          </Loaded>
        )}
      </div>
      {/* A buyer may have left without paying: a cashier who can't void the invoice reads whom to ask. */}
      {standing && !isToBePaid && staff && !hasDocumentsManage(staff) && (
        <p className="mt-4 text-note text-soft">
          ¿No se vendió? Pídele a quien administra la tienda que la anule.
        </p>
      )}
      {invoice && isVoiding ? (
        <VoidQuestion
          storeId={store.id}
          invoice={invoice}
          refund={refundOnVoid(invoice, buyerOf(invoice))}
          onVoided={() => {
            // Runs for any voided invoice, whether or not it was a sale by QR. `correctInvoice`
            // makes the same call after it cancels an unpaid QR sale.
            till.qr.cancelledHere(invoice.id)
            onClose()
          }}
          onCancel={() => setIsVoiding(false)}
        />
      ) : (
        <DialogActions>
          {standing && (
            <>
              {hasDocumentsManage(staff) && (
                <Button look="danger" onClick={() => setIsVoiding(true)}>
                  Anular
                </Button>
              )}
              <Button
                look="quiet"
                onClick={() => {
                  // The refusal comes before the question, so that nobody confirms a correction
                  // that is then turned down.
                  const refusal = refusalToCorrect(order)
                  if (refusal) toast.error(refusal)
                  else if (window.confirm(RELOAD_QUESTION)) {
                    // `correctInvoice` closes this dialog itself. If the cart already has lines it
                    // asks a second question, and on a no it returns early: cart and dialog stay
                    // as they are.
                    correctInvoice(till, products, standing, invoiceNumber)
                  }
                }}
              >
                Modificar
              </Button>
            </>
          )}
          {toHandOver && (
            <Button
              icon={<HandPlatter />}
              isBusy={steps.isBusy(toHandOver)}
              onClick={() => handOver(toHandOver)}
            >
              Entregado
            </Button>
          )}
          <Button
            icon={<Printer />}
            look={toHandOver ? 'quiet' : undefined}
            // Not `disabled`, so that the button can take the focus before the invoice is here.
            data-first-focus
            aria-disabled={!invoice}
            className="whitespace-nowrap aria-disabled:opacity-50"
            onClick={invoice ? print : undefined}
          >
            Imprimir / PDF
          </Button>
        </DialogActions>
      )}
    </Dialog>
  )
}

/**
 * The part that depends on a loaded invoice. It is mounted only once one is found, so this
 * component asks for the exchange rate no earlier; the rest of the sheet doesn't wait for that
 * rate.
 */
function InvoiceSheet({ invoice, slug }: { invoice: Invoice; slug: string }) {
  const { data: fiat } = useQuery(fiatQuery)
  // The QR notice depends on the session id alone, so it is also shown for an invoice that is paid
  // or cancelled. Its expiry line is left out when no expiry is set.
  const { status, qr_session_id, qr_expires_at, total_fires } = invoice
  return (
    <>
      {isCancelled(status) && (
        <Notice tone="bad" title="Factura anulada">
          {refundDue(invoice, buyerOf(invoice))}
        </Notice>
      )}
      <CustomerDetails invoice={invoice} />
      {qr_session_id && (
        <Notice title="Pago QR (Fires)">
          <p>Monto QR: {formatCount(total_fires)} Fires</p>
          {qr_expires_at && <p>Expira el {formatMoment(qr_expires_at)}</p>}
          <p className="wrap-anywhere">
            Link de pago:{' '}
            <span className="select-all">
              {publicOrigin() + paths.storeQrSession(slug, qr_session_id)}
            </span>
          </p>
        </Notice>
      )}
      <InvoiceLines {...{ invoice, parseModifierColorFromName }} currency="USDT" />
      <InvoiceTotals invoice={invoice} bsPerUsd={bcvRateOf(fiat)} />
    </>
  )
}
