import { toNumber } from '@/core/numbers'
import { partedByPrice } from '@/pos/tablePrices'
import type { OrderPayment, PosOrderRequest } from '@/store/orders/orderRecords'
import { orderedAtTable } from '../pos/tables.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { customerIn, discountOf } from './register.ts'
import type { NewOrder } from './storedOrder.ts'

/** The till sends its amounts as they were typed, and calls only the transfer `bs`. */
function toPayment({ payment_method: typed }: PosOrderRequest): OrderPayment {
  if (typed.source === 'pos_qr') return { ...typed, fires: 0 }
  const [bs_cash, bs_pos, bs_transfer] = [
    toNumber(typed.bs_cash),
    toNumber(typed.bs_pos),
    toNumber(typed.bs),
  ]
  return {
    ...typed,
    bs_cash,
    bs_pos,
    bs_transfer,
    bs: bs_cash + bs_pos + bs_transfer,
    cash_usdt: toNumber(typed.cash_usdt),
    usdt_tron: toNumber(typed.usdt_tron),
    fires: toNumber(typed.fires),
  }
}

export function toTillOrder(world: World, sale: PosOrderRequest, seller: StoredUser): NewOrder {
  const payment = toPayment(sale)
  const customer = world.users.find(({ id }) => id === sale.customer_id)
  const listed = customerIn(world, sale.store_id, sale.customer_id)
  if (!customer && (payment.fires || sale.change_to_fires?.enabled)) {
    return refuse(400, 'Para usar Fuegos, selecciona un cliente con cuenta')
  }
  // Only a sale that goes on with what its table owes names the account's version.
  const account =
    sale.payment_method.meta?.table_version !== undefined &&
    orderedAtTable(world, sale.store_id, sale.table_number)
  const parts = partedByPrice(
    sale.items.map((item) => ({ ...item, id: item.product_id, cv_builder_id: null })),
    account || [],
  )
  return {
    storeId: sale.store_id,
    items: parts.map(({ line }) => line),
    tablePrices: parts.map(({ tablePrice }) => tablePrice),
    isPaidElsewhere: account && account.length === 0,
    payment,
    type: sale.type,
    customer,
    seller,
    table: sale.table_number,
    guest: { ...sale.delivery_info?.customer, email: listed?.email, ci: listed?.ci_full },
    guestId: listed?.user_id,
    discount_percentage: listed && discountOf(world, listed),
    place: sale.delivery_info,
    rates: sale.currency_snapshot,
    requestId: sale.client_request_id,
    isPaid: payment.source === 'pos',
    wantsChangeInFires: sale.change_to_fires?.enabled,
  }
}
