import { useRef } from 'react'
import { formatUsd } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toCents, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { readsOfOrders } from '@/store/orders/orderQueries'
import { toast } from '@/ui/overlays/toast'
import type { OfflineClient, SellerOrderAnswer, SellerOrderRequest } from '../sellerRecords'
import { sellerQueries } from './queries'

const NEW_TOTAL_MS = 8000

/** The name of an order to a client, for its sending and for what its form keeps. */
export const workOf = (storeId: WireId, client: OfflineClient) =>
  `seller-order:${storeId}:${client.id}`

/** Sends an order for a shop. Prices may have changed since the shop was told a total. */
export function useSellerOrder(storeId: WireId, client: OfflineClient, onDone: () => void) {
  // The total that the shop was told. It isn't part of the input, by which a repeated order is recognised.
  const promisedCents = useRef(0)
  // The order has no id of its own, so after a lost answer the client's number of orders tells whether it came.
  const countOrders = async () => {
    const search = client.phone_normalized || client.phone || ''
    const found = await readNow(sellerQueries.clients(storeId, search, 'all'))
    return toNumber(found.find(({ id }) => sameId(id, client.id))?.order_count)
  }
  const ordering = useCheckedWrite<SellerOrderRequest, SellerOrderAnswer | undefined, number>({
    name: workOf(storeId, client),
    send: (order) => http.post(apiPath`/api/store/${storeId}/seller/orders`, order),
    before: countOrders,
    find: async (_, before) => ((await countOrders()) > before ? {} : null),
    refreshes: readsOfOrders(storeId),
    success: doneWith('Pedido creado', client.store_name),
    failure: 'Error al crear pedido',
    onSuccess: (answer) => {
      const order = answer?.order
      // The total differs from the one that the shop was told.
      if (order && toCents(order.total_usdt) !== promisedCents.current) {
        const total = formatUsd(order.total_usdt)
        toast(`Cambiaron los precios: el pedido quedó en ${total}`, { duration: NEW_TOTAL_MS })
      }
      forgetKeptWork(workOf(storeId, client))
      onDone()
    },
  })
  return {
    ...ordering,
    run: (order: SellerOrderRequest, cents: number) => {
      promisedCents.current = cents
      return ordering.run(order)
    },
  }
}
