import { type PaidTable, paidOffTable, writesBetween } from '../sale/account'
import { addToPosCart, isSameGoods, without } from '../sale/cart'
import { guestsOf, newSale, type Sale, soldTo } from '../sale/sale'

/** The sale on the screen after a charge, which may be an earlier one whose answer was lost. */
export function afterCharge(sale: Sale, charge: PaidTable, orderId?: string): Partial<Sale> {
  const isThisSale = sale.saleKey === charge.saleKey
  const isTheirTable =
    sale.table_label === charge.table_label && writesBetween(charge.account, sale.account) <= 1
  if (!isThisSale && !isTheirTable) return {}
  // The table may have been read again since, with the paid lines still on it.
  const lines = without(sale.account.lines, paidOffTable(charge))
  const ownSales = [...(sale.account.ownSales ?? []), ...(orderId ? [orderId] : [])]
  const account = { ...sale.account, lines, ownSales }
  if (isThisSale) {
    const added = without(without(sale.cart, charge.cart), lines)
    return {
      ...newSale(sale.table_label),
      // Products that were rung up since the charge are for the same customer.
      ...(added.length > 0 && { ...guestsOf(sale), delivery: null }),
      // Without `sent`: `release` takes off what a save without an answer may have written.
      account: { ...account, sent: undefined },
      cart: addToPosCart(lines, added),
    }
  }
  const cart = without(sale.cart, without(sale.account.lines, lines))
  return {
    ...(!isSameGoods(lines, sale.account.lines) && { delivery: null }),
    // A sale with the same lines was paid, so its customer is removed: the next guests are others.
    ...(cart.length === 0 && sale.cart.length > 0 && soldTo(null)),
    account,
    cart,
  }
}
