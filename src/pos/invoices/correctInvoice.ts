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

/** The delivery that an invoice's buyer pays for, even if it has arrived: the correction takes it over. */
export function deliveryDue(invoice: Invoice): PosDeliverySetting | null {
  const { type, status, delivery_info: place, delivery_fee_usdt, delivery_photo_url } = invoice
  const hasCome = hasEnded(status) || Boolean(delivery_photo_url)
  // For a sale by QR, the driver collects the fee on arrival.
  const isPaidApart = hasCome && sourceOf(invoice) === 'pos_qr'
  if (type !== 'delivery' || isPaidApart || !place?.address) return null
  // A pin that the buyer has set in the web shop says more than their address.
  const link = place.link || (place.coords ? mapPointLink(place.coords) : '')
  return { address: place.address, link, fee: toNumber(delivery_fee_usdt) }
}

/** Looks the invoice's buyer up in the register: the printed name alone gives no discount. */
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

/**
 * Cancels a corrected invoice that still waits for its payment by QR. Its link must not be paid
 * as well, and its goods are for sale again.
 */
async function endUnpaidQr(
  { store, counter, dialogs, checkout, qr }: Till,
  invoice: Invoice,
  invoiceNumber: number,
): Promise<void> {
  const { id, table_number } = invoice
  const paid = paymentIn(invoice)
  if (paid?.source !== 'pos_qr' || toNumber(paid.fires) > 0) return
  const pressed = counter.press()
  // The cancelled sale may itself correct an invoice, which still counts: the new sale corrects that one.
  const corrects = paid.meta?.corrects ?? null
  let before: Invoice | null = null
  try {
    if (corrects) {
      before = await appQueryClient.fetchQuery(orderQueries.sale(store.id, corrects))
    }
    await orFoundInPlace<unknown>(
      http.post(apiPath`/api/store/order/${id}/status`, { status: 'cancelled' }),
      () => readIfCancelled(store.id, invoiceNumber),
      // Checked after a refusal, too: a colleague may have cancelled it first.
      () => true,
    )
  } catch (error) {
    // It may have been paid meanwhile: then it is corrected like any other.
    showFailure(error, 'El pago QR de esta factura sigue abierto. Anúlala antes de cobrar.')
    return
  }
  qr.cancelledHere(id)
  readAgain([catalogueOf(store.slug)])
  if (!pressed.isHere()) return
  // The unpaid goods may go back on their own table's account, but on no other's.
  counter.change(({ table_label, correction }) => ({
    correction: correction && {
      ...correction,
      of: corrects,
      terms: before && soldTermsOf(before),
      mayBePaid: table_label !== table_number,
    },
  }))
  // Goods that nobody has paid for cost today's prices.
  if (dialogs.isOpen('payment')) checkout.lookAgain()
}

/** Says what happens to the seats and appointments that were booked with an invoice. */
function tellOfBookings(invoice: Invoice, invoiceNumber: number, cart: Cart): void {
  const left = departuresOf(invoice)?.find((departure) => {
    const date = storeTime(departure)
    return date && date < new Date()
  })
  // Seats stay on the trip that has left: without this word, a passenger comes to the next one in vain.
  if (left) {
    const text = `Sus cupos siguen en el viaje que salió el ${formatMoment(left)}. Para otra salida, usa «Nueva facturación» y anula la factura #${formatInvoiceNumber(invoiceNumber)}.`
    toast(text, { duration: 10_000 })
  }
  // Only appointments that lie ahead are lost: one that has begun stays with the new sale.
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
 * Puts an invoice's goods on the counter, to be charged again. The invoice counts until it is
 * voided; one that still waits for its payment by QR is cancelled at once.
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
  // Lines that are saved nowhere else, such as a table's new order, are set aside first.
  if (hasUnsavedLines(before) && !isSameAgain) drafts.setAside(before)
  counter.change(({ table_label }) => ({
    // The table's account stays out: its guests still owe what they have ordered.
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
