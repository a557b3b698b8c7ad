import {
  allOf,
  anyRecord,
  like,
  rowsOf,
  asNumber,
  or,
  record,
  renamed,
  type Shape,
  asText,
  asId,
} from '@/core/kept'
import type { SoldTerms } from '@/store/orders/corrections'
import { keptOptions } from '@/store/orders/keptGoods'
import type { SoldLine } from '@/store/orders/soldLines'
import type { FoundCustomer } from '@/store/people/customers'
import type { PosCartLine } from '../tillRecords'
import { type PaidTable, type TableAccount, UNREAD_ACCOUNT } from './account'
import type { Correction } from './correction'
import { type Guests, newSale, NO_PAYMENTS, type PosDeliverySetting, type Sale } from './sale'

const line = {
  id: asId,
  name: or(asText, 'Producto'),
  price_usdt: asNumber,
  quantity: asNumber,
  modifiers: keptOptions,
}
/** A line without a price or a quantity is dropped: it can't be charged. */
export const keptCart = rowsOf(record<PosCartLine>(line))
const accountOf = (cart: Shape<PosCartLine[]>) =>
  record<TableAccount>({ lines: cart, version: or(asNumber, null), sent: or(cart, undefined) })
export const keptAccount = or(accountOf(keptCart), UNREAD_ACCOUNT)

const delivery = or(
  record<PosDeliverySetting>({ address: asText, link: or(asText, ''), fee: asNumber }),
  null,
)
/** A sale's customer, and where it is delivered. */
export const keptGuests = record<Guests>({
  selectedCustomer: or(record<FoundCustomer>({ id: asId }), null),
  customerName: or(asText, ''),
  customerPhone: or(asText, ''),
  customerEmail: or(asText, ''),
  customerCI: or(asText, ''),
  delivery,
})

const correction = record<Correction>({
  of: or(asNumber, null),
  terms: or(
    record<SoldTerms>({
      lines: rowsOf(record<SoldLine>(line)),
      bs: or(asNumber, null),
      delivery,
      customer_id: or(asText, null),
    }),
    null,
  ),
  table: or(asText, null),
  mayBePaid: (kept) => kept === true,
})
const flatCorrection = renamed({ corrects: 'of', earlier: 'terms', goesTo: 'table' }, correction)

/** Earlier releases held the fields of a correction in the sale itself. */
const correctionIn: Shape<Correction | null> = (sale) => {
  const { correction: kept } = anyRecord(sale)
  if (kept !== undefined) return or(correction, null)(kept)
  const { of, terms, table, mayBePaid } = flatCorrection(sale)
  return of !== null || table !== null || mayBePaid ? { of, terms, table, mayBePaid } : null
}

/** Earlier releases called the transfer `bs`. */
const keptPayments = renamed({ bs: 'bs_transfer' }, like(NO_PAYMENTS))
const keptInserted = rowsOf((id) => (id === 'bs' ? 'bs_transfer' : id) as Sale['inserted'][number])

/** A sale on the counter, or one that was set aside. */
export const keptSale: Shape<Sale> = (kept) => {
  const { cart, account, payments, inserted } = anyRecord(kept)
  return {
    ...like(newSale(''))(kept),
    ...keptGuests(kept),
    cart: or(keptCart, [])(cart),
    account: keptAccount(account),
    payments: or(keptPayments, NO_PAYMENTS)(payments),
    inserted: or(keptInserted, [])(inserted),
    correction: correctionIn(kept),
  }
}

const wholeCart = allOf(record<PosCartLine>(line))
/** All lines or none: a paid line that is missing here would be charged again at its table. */
export const keptPaidTable = {
  saleKey: asText,
  table_label: asText,
  account: accountOf(wholeCart),
  cart: wholeCart,
} satisfies Record<keyof PaidTable, unknown>
