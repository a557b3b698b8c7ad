import { useRef } from 'react'
import { formatUsd } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toCents, toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { readsOfOrders } from '@/store/orders/orderQueries'
import { toast } from '@/ui/overlays/toast'
import type { OfflineClient, SellerOrderAnswer, SellerOrderRequest } from '../sellerRecords'
import { sellerQueries } from './queries'

const NEW_TOTAL_MS = 8000

/** Under this name its form is kept, too. */
export const workOf = (storeId: WireId, client: OfflineClient) =>
  `seller-order:${storeId}:${client.id}`

/** Orders for a shop, at prices that may have changed since it was told them. */
export function useSellerOrder(storeId: WireId, client: OfflineClient, onDone: () => void) {
  // What the shop was told. Not part of the input: a repetition is known by that, whatever it costs.
  const promisedCents = useRef(0)
  // The order carries no id against repetition; the client's count of orders tells whether it came.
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
      // The shop was promised another sum: it has to be told.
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
