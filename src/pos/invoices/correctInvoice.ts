import { storeTime } from '@/core/dates/venezuela'
import { formatDateTime, formatInvoiceNumber, formatMoment } from '@/core/format'
import { showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { appQueryClient, readAgain } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { asksForAppointment } from '@/options/whatOptionsAsk'
import { soldTermsOf } from '@/store/orders/corrections'
import { orderQueries, readIfCancelled } from '@/store/orders/orderQueries'
import type { Invoice } from '@/store/orders/orderRecords'
import { buyerOf, departuresOf, hasEnded } from '@/store/orders/orderStatus'
import { paymentIn, sourceOf } from '@/store/orders/paymentIn'
import { soldIn } from '@/store/orders/soldLines'
import type { Product } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { mapPointLink } from '@/transport/mapLinks'
import { toast } from '@/ui/overlays/toast'
import { buyerNow } from '../customers/buyerNow'
import { type Cart, isSameGoods, linesOfInvoice } from '../sale/cart'
import { correctionOf } from '../sale/correction'
import { newSale, type PosDeliverySetting, withDiscountOf } from '../sale/sale'
import type { Till } from '../screen/useTill'
import { hasUnsavedLines } from '../tables/Tables'

const REPLACE_QUESTION =
  'El carrito tiene productos. ¿Deseas reemplazarlos con los de esta factura?'

/** The delivery that an invoice's buyer pays for, also if it has come: their correction takes it over. */
export function deliveryDue(invoice: Invoice): PosDeliverySetting | null {
  const { type, status, delivery_info: place, delivery_fee_usdt, delivery_photo_url } = invoice
  const hasCome = hasEnded(status) || Boolean(delivery_photo_url)
  // Of a sale by QR, its driver has asked for the fee.
  const isPaidApart = hasCome && sourceOf(invoice) === 'pos_qr'
  if (type !== 'delivery' || isPaidApart || !place?.address) return null
  // The web shop's buyers set a pin, which says more than their words.
  const link = place.link || (place.coords ? mapPointLink(place.coords) : '')
  return { address: place.address, link, fee: toNumber(delivery_fee_usdt) }
}

/** A discount hangs on who somebody is, not on the name that an invoice prints. */
async function recallBuyer(
  { store, counter }: Till,
  { customer_id: id, customer }: Invoice,
): Promise<void> {
  if (!id || !customer) return
  const pressed = counter.press()
  const { ci: ci_full, phone, email } = customer
  const named = { id, full_name: buyerOf({ customer }), ci_full, phone, email }
  const buyer = await buyerNow(appQueryClient, store.id, named)
  if (!buyer || !pressed.isHere() || counter.sale().selectedCustomer) return
  counter.change((sale) => ({ selectedCustomer: withDiscountOf(sale, buyer) }))
}

/** Guests who pay in another way must not pay by the link as well, and their goods are for sale again. */
async function endUnpaidQr(
  { store, counter, dialogs, checkout, qr }: Till,
  invoice: Invoice,
  invoiceNumber: number,
): Promise<void> {
  const { id, table_number } = invoice
  const paid = paymentIn(invoice)
  if (paid?.source !== 'pos_qr' || toNumber(paid.fires) > 0) return
  const pressed = counter.press()
  // The invoice that it was to replace still counts.
  const corrects = paid.meta?.corrects ?? null
  let before: Invoice | null = null
  try {
    if (corrects) {
      before = await appQueryClient.fetchQuery(orderQueries.sale(store.id, corrects))
    }
    await orFoundInPlace<unknown>(
      http.post(apiPath`/api/store/order/${id}/status`, { status: 'cancelled' }),
      () => readIfCancelled(store.id, invoiceNumber),
      // Also where it is refused: a colleague may have been faster.
      () => true,
    )
  } catch (error) {
    // It may be paid by now, and is corrected like any other.
    showFailure(error, 'El pago QR de esta factura sigue abierto. Anúlala antes de cobrar.')
    return
  }
  qr.cancelledHere(id)
  readAgain([catalogueOf(store.slug)])
  if (!pressed.isHere()) return
  // At their own table its guests may owe them again; no others shall.
  counter.change(({ table_label, correction }) => ({
    correction: correction && {
      ...correction,
      of: corrects,
      terms: before && soldTermsOf(before),
      mayBePaid: table_label !== table_number,
    },
  }))
  // What nobody has paid costs what it does today.
  if (dialogs.isOpen('payment')) checkout.lookAgain()
}

/** Says what becomes of the seats and hours that were booked with an invoice. */
function tellOfBookings(invoice: Invoice, invoiceNumber: number, cart: Cart): void {
  const left = departuresOf(invoice)?.find((departure) => {
    const date = storeTime(departure)
    return date && date < new Date()
  })
  // Whoever missed it would come for the next one without a seat.
  if (left) {
    const text = `Sus cupos siguen en el viaje que salió el ${formatMoment(left)}. Para otra salida, usa «Nueva facturación» y anula la factura #${formatInvoiceNumber(invoiceNumber)}.`
    toast(text, { duration: 10_000 })
  }
  // An hour that has begun goes on with what is charged now.
  const ahead = invoice.appointments?.filter(({ start_at }) => Date.parse(start_at) > Date.now())
  if (ahead?.length !== 0 && cart.some((line) => asksForAppointment(line, line.modifiers))) {
    const hours = ahead?.map(({ start_at }) => formatDateTime(start_at)) ?? []
    const lost =
      hours.length > 1
        ? `se pierden sus horas reservadas (${hours.join(' · ')})`
        : 'se pierde su hora reservada'
    const text = `Si anulas la factura #${formatInvoiceNumber(invoiceNumber)}, ${lost}. Para otra hora, agrega el servicio con ella y luego quita este. Para cobrar solo lo nuevo, usa «Nueva facturación».`
    toast(text, { duration: 10_000 })
  }
}

/**
 * Puts an invoice's goods on the counter, to be charged anew. The invoice counts until it is voided,
 * unless it still waited to be paid by QR.
 */
export function correctInvoice(
  till: Till,
  products: readonly Product[],
  invoice: Invoice,
  invoiceNumber: number,
): void {
  const { counter, dialogs, drafts } = till
  const { customer } = invoice
  if (!invoice.items || (counter.sale().cart.length > 0 && !window.confirm(REPLACE_QUESTION)))
    return
  const correction = correctionOf(invoice, invoiceNumber)
  const cart = linesOfInvoice(soldIn(invoice), products)
  const before = counter.sale()
  const isSameAgain = before.correction?.of === invoiceNumber && isSameGoods(before.cart, cart)
  // Nobody else knows what was just ordered at a table.
  if (hasUnsavedLines(before) && !isSameAgain) drafts.setAside(before)
  counter.change(({ table_label }) => ({
    // Without the table's account: its guests still owe what they have ordered.
    ...newSale(table_label),
    cart,
    delivery: deliveryDue(invoice),
    correction,
    ...(customer && {
      customerName: buyerOf(invoice),
      customerPhone: customer.phone ?? '',
      customerEmail: customer.email ?? '',
      customerCI: customer.ci ?? '',
    }),
  }))
  void recallBuyer(till, invoice)
  void endUnpaidQr(till, invoice, invoiceNumber)
  dialogs.close('invoice')
  toast.success('Productos cargados al carrito para modificar')
  tellOfBookings(invoice, invoiceNumber, cart)
}
