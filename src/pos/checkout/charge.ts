import { allOf, present, asId, asNumber, like, record, wireRecord } from '@/core/kept'
import { http } from '@/core/net/http'
import { pause } from '@/core/pause'
import type { WireId } from '@/core/wire'
import { PAYMENT_METHODS, sentAs } from '@/store/money/paymentMethods'
import { type KnownRates, withStandIns } from '@/store/money/rates'
import type { Tender } from '@/store/money/tender'
import { afterOrder, confirmAppointments, createOrder } from '@/store/orders/orderCreation'
import { hourOf } from '@/store/orders/orderItems'
import type { Order, PosOrderRequest, PosPaymentFields } from '@/store/orders/orderRecords'
import type { PaidTable } from '../sale/account'
import { keptPaidTable } from '../sale/keptSale'
import { type Sale, tableOf } from '../sale/sale'
import { bookingOn } from '../sale/travellers'
import { leftForLater, parsePosAmount, paymentOf, type PaymentTerms, qrFiresTotal } from './payment'

/** What one press charges: plain data, so that it can be sent again after a reload. */
export interface Charge extends PaidTable {
  total: number
  /** What is handed back over the counter, in dollars, and the rates that it was reckoned with. */
  change: number
  rates: KnownRates
  order: PosOrderRequest
  /** What the buyer pays later, in dollars. */
  later: number
  /** The price of a sale by QR, in Fires. */
  qrFires?: number
}

export const keptCharge = record<Charge>({
  ...keptPaidTable,
  total: asNumber,
  change: asNumber,
  rates: like<KnownRates>({ bs: null, fires: null }),
  later: asNumber,
  order: wireRecord<PosOrderRequest>({
    store_id: asId,
    items: allOf(present),
    payment_method: present,
    change_to_fires: present,
  }),
})

function toDeliveryInfo({
  customerName,
  customerPhone,
  delivery,
}: Sale): PosOrderRequest['delivery_info'] {
  const [name, phone] = [customerName.trim() || null, customerPhone.trim() || null]
  const who = name || phone ? { customer: { name, phone } } : null
  if (!delivery) return who
  return { ...who, address: delivery.address || delivery.link, link: delivery.link || null }
}

/**
 * The version of the table's account is sent only for a sale that includes its lines: they are
 * invoiced at the account's prices.
 */
const originOf = ({ account: { lines, version }, correction }: Sale) => ({
  table_version: lines.length > 0 && version !== null ? version : undefined,
  corrects: correction?.of ?? undefined,
  scheduled_for: correction?.scheduled_for || correction?.terms?.scheduled_for,
})

/**
 * The amounts as typed. An amount that was not fully counted is sent as it was counted, so that
 * the customer isn't charged for more.
 */
const countedOf = (payments: Sale['payments'], amounts: Tender): PosPaymentFields =>
  Object.fromEntries(
    PAYMENT_METHODS.map(({ id }) => {
      const isCounted = parsePosAmount(payments[id]) <= amounts[id]
      return [sentAs(id), isCounted ? payments[id] : String(amounts[id] || '')]
    }),
  ) as PosPaymentFields

export function counterCharge(store_id: WireId, sale: Sale, terms: PaymentTerms): Charge {
  const { saleKey, cart, table_label, account, payments, selectedCustomer } = sale
  const { total, change, mayReturnFires, amounts } = paymentOf(sale, terms)
  const rates = withStandIns(terms.rates)
  const changeFires = change * rates.fires
  const givesChange = sale.giveChangeInFires && mayReturnFires
  const order: PosOrderRequest = {
    store_id,
    items: cart.map((line) => {
      const { id, quantity, modifiers, doc_forms = [], appointment: hold } = line
      return {
        product_id: id,
        quantity,
        modifiers,
        doc_forms,
        travel_booking: bookingOn(line, sale),
        appointment: hourOf(hold),
      }
    }),
    type: sale.delivery ? 'delivery' : 'dine_in',
    payment_method: {
      ...countedOf(payments, amounts),
      source: 'pos',
      meta: {
        usdt_tron_hash: sale.tronHash.trim() || null,
        transfer_reference: sale.transferReference.trim() || null,
        proof_cash_bill_image_base64: null,
        change_fires: givesChange ? changeFires : undefined,
        ...originOf(sale),
      },
    },
    currency_snapshot: rates,
    table_number: tableOf(sale),
    delivery_info: toDeliveryInfo(sale),
    customer_id: selectedCustomer?.id ? String(selectedCustomer.id) : null,
    change_to_fires: givesChange
      ? { enabled: true, change_usdt: change, change_fires: changeFires }
      : { enabled: false },
  }
  return {
    saleKey,
    cart,
    table_label,
    account,
    total,
    change: givesChange ? 0 : change,
    rates: terms.rates,
    later: leftForLater(sale),
    order,
  }
}

/** The same order, unpaid: the customer pays it from their own wallet. */
export function qrCharge(storeId: WireId, sale: Sale, terms: PaymentTerms): Charge {
  const { order, ...charge } = counterCharge(storeId, sale, terms)
  return {
    ...charge,
    qrFires: qrFiresTotal(sale, terms.rates),
    order: {
      ...order,
      items: order.items.map(({ appointment: _hold, ...item }) => item),
      payment_method: {
        source: 'pos_qr',
        fires: 0,
        meta: { mode: 'qr_fires_only', ...originOf(sale) },
      },
      change_to_fires: { enabled: false },
    },
  }
}

/**
 * How long a payment waits for its appointments and driver: on a slow line they may take
 * longer, and the next customer is waiting.
 */
const FOLLOWS_WITHIN_MS = 8000

async function bookAndBring({ order: request, cart }: Charge, order: Order): Promise<void> {
  const holdIds = [...new Set(cart.flatMap(({ appointment }) => appointment?.hold_id || []))]
  await confirmAppointments({ storeId: request.store_id, holdIds }, order)
  if (request.type !== 'delivery' || !order.id) return
  const delivery = { kind: 'delivery', source: 'store_delivery', order_id: order.id }
  await afterOrder(() => http.post('/api/transport/create', delivery), {
    order,
    failure: 'Orden creada, pero no se pudo crear el transporte',
    late: 'Ya se pidió el transporte',
  })
}

/** Creates the order, once for each `id`, with its appointments and its driver. */
export async function sendCharge(charge: Charge, id: string): Promise<Order> {
  const order = await createOrder(charge.order, id)
  await Promise.race([bookAndBring(charge, order), pause(FOLLOWS_WITHIN_MS)])
  return order
}
