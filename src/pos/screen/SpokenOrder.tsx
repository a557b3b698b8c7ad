import { useState } from 'react'
import { countOf } from '@/core/format'
import { goodsKey } from '@/store/products/goodsKey'
import { type Cart, unitsIn, without } from '../sale/cart'
import { totalOf, useSale, useSaleRates } from '../sale/sale'
import { spokenPrice } from '../sale/spokenPrice'
import type { Till } from './useTill'
import { useWaitingOrders } from './useWaitingOrders'

/** Up to this many changes are read aloud one by one, more of them only as a number. */
const MOST_SPOKEN = 3

/** The products whose quantity has changed, with their new quantity. */
function changesIn(cart: Cart, before: Cart): string[] {
  const changed = [...without(cart, before), ...without(before, cart)]
  const names = new Map(changed.map((line) => [goodsKey(line), line.name]))
  return [...names].map(
    ([key, name]) => `${unitsIn(cart.filter((line) => goodsKey(line) === key))} ${name}`,
  )
}

/** Reads aloud what the order's new lines and total are, and that the web shop has new orders. */
export function SpokenOrder({ till }: { till: Till }) {
  const { counter, changeDue } = till
  const { newOnes } = useWaitingOrders(till)
  const sale = useSale(counter)
  const rates = useSaleRates(counter)
  const { cart } = sale
  const [heard, setHeard] = useState({ cart, changes: [] as string[] })
  if (heard.cart !== cart) {
    const changes = changesIn(cart, heard.cart)
    setHeard({ cart, changes: changes.length > 0 ? changes : heard.changes })
  }
  const { changes } = heard
  const isShort = changes.length > 0 && changes.length <= MOST_SPOKEN
  const lines = isShort ? changes.join(', ') : countOf(unitsIn(cart), 'artículo')
  return (
    // With `aria-live` it is also heard beside an open dialog.
    <div aria-live="polite" className="sr-only">
      <p role="status">
        {cart.length > 0
          ? `${lines}. Total ${spokenPrice(totalOf(sale), rates)}`
          : changeDue
            ? `Cambio ${spokenPrice(changeDue.change, changeDue.rates)}`
            : 'El carrito está vacío'}
      </p>
      <p role="status">{newOnes > 0 && `Pedidos nuevos: ${newOnes}`}</p>
    </div>
  )
}
