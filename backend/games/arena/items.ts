/*
 * Turns requests into calls to the item functions: the inventory and the listings are read,
 * filtered and sent, while buying and offering pass straight to `buy` and `offer`. Those two make
 * the checks and throw on a refusal, so the success answer is reached only when they return.
 */
import type { ItemListing } from '@/games/arena/itemRecords'
import type { Family } from '../../server/backend.ts'
import { buy, goodsState, itemsOf, listingsOf, offer } from './goods.ts'

const RARITIES = ['common', 'uncommon', 'rare', 'epic', 'legendary']
/**
 * A listing has just one of the two prices. Sorting by price compares the bare numbers, whatever
 * the currency.
 */
const priceOf = ({ price_fuegos, price_coins }: ItemListing) => Number(price_fuegos ?? price_coins)

const ORDERS: Record<string, (a: ItemListing, b: ItemListing) => number> = {
  price_asc: (a, b) => priceOf(a) - priceOf(b),
  price_desc: (a, b) => priceOf(b) - priceOf(a),
  // Rarest first: legendary has index 4 and common 0, so b minus a puts legendary ahead.
  rarity: (a, b) => RARITIES.indexOf(b.rarity) - RARITIES.indexOf(a.rarity),
}

/** Users' items from all games, and the market for them. */
export const items: Family = {
  state: goodsState,
  routes(router, backend) {
    const { world } = backend

    router.get('/inventory', (req, res) => {
      const { game = 'all' } = req.query
      const all = itemsOf(world, backend.userOf(req))
      // Global items belong to no single game and so appear under every game's filter.
      const fits = (source: string) => game === 'all' || source === game || source === 'global'
      res.json({ items: all.filter(({ game_source }) => fits(game_source)) })
    })

    router.get('/market/listings', (req, res) => {
      backend.userOf(req)
      const query = req.query as Record<string, string | undefined>
      const { game = 'all', category, rarity, sort = '', search = '' } = query
      const words = search.trim().toLowerCase()
      const listings = listingsOf(world).filter(
        (listing) =>
          (game === 'all' || listing.game_source === game) &&
          (!category || listing.category === category) &&
          (!rarity || listing.rarity === rarity) &&
          `${listing.item_name} ${listing.item_key}`.toLowerCase().includes(words),
      )
      // Without a `sort`, the stored order stays, newest first. `toSorted` also keeps that order
      // between equal listings.
      const order = ORDERS[sort]
      res.json({ listings: order ? listings.toSorted(order) : listings })
    })

    router.post('/market/buy/:id', (req, res) => {
      buy(backend, backend.userOf(req), req.params.id, req.body?.quantity)
      res.json({ success: true })
    })

    router.post('/market/list', (req, res) => {
      offer(world, backend.userOf(req), req.body ?? {})
      res.json({ success: true })
    })
  },
}
