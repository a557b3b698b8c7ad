import { randomUUID } from 'node:crypto'
import type { OfferPricing } from '@/store/orders/cartRecords'
import type { OgtOffer } from '@/store/orders/orderRecords'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'

export interface OffersState {
  /** What each offer of the lobby gives; one that isn't here is over. */
  offerTerms: OgtOffer[]
  /** The code of the short link that a store's offers share, by the store's id. */
  offerCodes: Record<string, string>
  /** What each claim is for, by its id. */
  offerClaims: Map<string, OfferPricing & { product_id: string }>
}

declare module '../server/world.ts' {
  interface World extends OffersState {}
}

export const offersState = (): OffersState => ({
  offerTerms: [
    {
      id: 'offer-cachitos',
      is_active: true,
      product_id: 'espiga-cachito',
      quantity: 2,
      discount_percent: 50,
      body: 'Lleva dos cachitos de jamón y paga uno.\nRecién salidos del horno.',
    },
    {
      id: 'offer-los-roques',
      is_active: true,
      product_id: 'brisa-losroques',
      price_override_usdt: 180,
      body: 'Dos días de playa con vuelo, posada y comidas, al precio de esta temporada.',
    },
  ],
  offerCodes: { [STORES.espiga.id]: '305070' },
  offerClaims: new Map(),
})

/** Offers that people open from the lobby or by a code, and what each of them takes a price down to. */
export const offers: Family = {
  state: offersState,
  routes(router, backend) {
    const { world } = backend
    const termsOf = (id: unknown) =>
      world.offerTerms.find((terms) => terms.id === id && terms.is_active)

    router.get('/gran-tarvo-offers/resolve', (req, res) => {
      const terms = termsOf(req.query.offer_id)
      const shown = world.offers.find(({ id }) => id === terms?.id)
      res.json(
        (terms ? { active: true, offer: { ...shown, ...terms } } : { active: false }) satisfies {
          active: boolean
          offer?: OgtOffer
        },
      )
    })

    router.post('/gran-tarvo-offers/:id/claim', (req, res) => {
      backend.userOf(req)
      const { product_id, price_override_usdt, discount_percent } =
        termsOf(req.params.id) ?? refuse(404, 'Esta oferta ya terminó')
      const claim_id = randomUUID()
      world.offerClaims.set(claim_id, {
        offer_id: req.params.id,
        claim_id,
        product_id: String(product_id),
        unit_price_override_usdt: price_override_usdt,
        discount_percent,
      })
      res.json({ claim_id })
    })
  },
}
