/*
 * Sends the whole cart as one request, with one order for each store, and then tidies up after it.
 * The cart's groups and the chosen payment method travel together into `send`, and `onSuccess`
 * gets those same groups back. It therefore clears what was ordered, not whatever the cart holds
 * by then.
 */
import { useNavigate } from 'react-router'
import { toast } from '@/ui/toast'
import { logFailure } from '@/core/failures'
import { http } from '@/core/http'
import { paths } from '@/core/paths'
import { useAuth } from '@/core/session'
import type { PaymentMethodId } from '@/store/records'
import { useWrite } from '@/core/useWrite'
import { BALANCE_READS } from '@/wallet/queries'
import { useCart } from '../CartProvider'
import { withoutOrdered } from '../checkout/basket'
import { addressOf } from '../checkout/deliveryPlace'
import { checkoutKey, endAttempt, orderContents, requestIdFor } from '../checkout/requestId'
import type { Order, OrderPayment } from '@/store/orderRecords'
import type { CartStoreGroup } from '@/store/cartRecords'
import { toBulkOrder } from './bulkOrder'

interface Purchase {
  groups: CartStoreGroup[]
  method: PaymentMethodId
}

/** Orders from every store in the cart at once, and from each only once. */
export function useBulkCheckout(onOrdered: () => void) {
  const navigate = useNavigate()
  const { user, refreshUser } = useAuth()
  const { itemsByStore, deliveryLocation, deliveryQuotes, setCart } = useCart()
  const keyOf = ({ store_id }: CartStoreGroup) => checkoutKey(user?.id, store_id)

  const toOrder = (group: CartStoreGroup) => {
    const contents = orderContents(group.items, addressOf(deliveryLocation))
    // The id is asked for by user, store and contents, so each store's order in the bulk carries a
    // request id of its own.
    const requestId = requestIdFor(keyOf(group), contents)
    return toBulkOrder(group, deliveryLocation, deliveryQuotes[group.store_id], requestId)
  }

  const { run, isRunning } = useWrite({
    send: ({ groups, method }: Purchase) => {
      const payment_method: OrderPayment = { source: 'global_cart_checkout', method }
      return http.post<{ success?: boolean; orders?: Order[] }>('/api/store/order/create-bulk', {
        orders: groups.map(toOrder),
        payment_method,
      })
    },
    refreshes: [...BALANCE_READS, ['store-catalogue']],
    failure: null,
    onSuccess: ({ success, orders = [] }, { groups }) => {
      if (!success) return
      toast.success(`¡Gracias! Se han creado ${orders.length} órdenes.`)
      // Each store's attempt is closed under the same key that `toOrder` used for its request id.
      // A change to `keyOf` must therefore serve both places.
      for (const group of groups) endAttempt(keyOf(group))
      const ordered = groups.flatMap(({ items }) => items)
      // The updater gets the cart's current lines, so the removal does not rest on the list from
      // an older render.
      setCart((lines) => withoutOrdered(lines, ordered))
      onOrdered()
      void navigate(paths.profile)
      // Neither the navigation nor the user's refresh is awaited: the page changes without waiting
      // for the new user data.
      void refreshUser()
    },
    onFailure: (error) => {
      logFailure('[GlobalCart] Error in checkout:', error)
      toast.error('Error al procesar el pago global')
    },
  })

  return {
    checkoutGlobalCart: (method: PaymentMethodId) => void run({ groups: itemsByStore, method }),
    isOrdering: isRunning,
  }
}
