/*
 * Lists the platform's offers and adds new ones. They live among the stores' offers and are told
 * apart by the scope `mavo`, which one route filters by and the other sets.
 */
import type { NewMavoOffer } from '@/admin/offerRecords'
import { sellerOf } from '../catalogue/products.ts'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { addOffer, offersWhere } from '../store_finance/storeOffers.ts'

/** The platform's own offers. `storeOffers` has the route that switches them on and off. */
export const adminOffers: Family = {
  routes(router, { world }) {
    router.get('/gran-tarvo-offers/mavo', (_req, res) => {
      res.json({ offers: offersWhere(world, ({ scope }) => scope === 'mavo') })
    })

    router.post('/gran-tarvo-offers/mavo', (req, res) => {
      const offer = req.body as NewMavoOffer
      const { title, product_id, quantity, priority, is_active } = offer
      if (!title) return refuse(400, 'La oferta necesita un título')
      // A missing quantity or one sent as text fails here too, since `Number.isInteger` doesn't
      // convert.
      if (!Number.isInteger(quantity) || quantity < 1) {
        return refuse(400, 'La cantidad es un número entero desde 1')
      }
      const terms = { product_id, quantity, priority, is_active }
      // The offer is added under the seller of its product, who is looked up before `addOffer`
      // runs.
      res.json({ id: addOffer(world, sellerOf(world, product_id), 'mavo', offer, terms) })
    })
  },
}
