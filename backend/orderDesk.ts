/*
 * Lists a store's orders that have not ended yet; staffOf comes first, so the caller is checked
 * against that store before orders are read.
 */
import { hasEnded } from '@/store/orderStatus'
import type { Family } from './backend.ts'

export const orderDesk: Family = {
  routes(router, backend) {
    router.get('/store/order/:storeId/orders/active', (req, res) => {
      backend.staffOf(req, req.params.storeId)
      res.json(
        backend.world.orders.filter(
          ({ store_id, status }) => store_id === req.params.storeId && !hasEnded(status),
        ),
      )
    })
  },
}
