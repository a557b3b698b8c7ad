/*
 * Serves what the site shows without asking for an account: platform numbers, a random choice of
 * products, the changelog, bingo rooms and raffles. Each request is answered from the current
 * world, so a new room or a finished raffle shows up at the next call. The statistics and the
 * lists use the same filters for joinable rooms and running raffles, so a change to a filter
 * affects both.
 */
import { onePressOf } from '@/options/whatIsMissing'
import type {
  ChangelogEntry,
  PublicBingoRoom,
  PublicProductSummary,
  PublicRaffle,
  PublicStats,
} from '@/public_site/records'
import type { Product, Store } from '@/store/records'
import { isBingoRoom } from '../games/bingo/room.ts'
import { isOpen } from '../games/room.ts'
import type { Family } from '../server/backend.ts'
import { addUp, cents } from '../server/money.ts'
import { isListed } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { onSale } from '../store/onSale.ts'
import { seededChangelog } from './changelogSeed.ts'

export interface PublicSiteState {
  changelog: ChangelogEntry[]
}

declare module '../server/world.ts' {
  interface World extends PublicSiteState {}
}

export const publicSiteState = (): PublicSiteState => ({ changelog: seededChangelog() })

/** The numbers of the platform's past, to which the present ones are added. */
const PAST = {
  activeUsers: 1275,
  bingo: 9410,
  raffles: 211,
  otherGames: 14_295,
  fires: 480_000,
  coins: 2_140_000,
  prizes: 186_400,
}

/**
 * Company raffles stay listed; only private ones are hidden.
 */
const listedRaffles = ({ raffles }: World) =>
  raffles.filter(({ visibility }) => visibility !== 'private')
const runningRaffles = (world: World) =>
  listedRaffles(world).filter(({ status }) => status === 'active')
/**
 * A room must be public, open and have a free place: with 8 players of at most 8 it is left out.
 * The type filter goes first, so that the bingo route can read each room's round.
 */
const joinableRooms = ({ rooms }: World) =>
  rooms
    .filter(isBingoRoom)
    .filter((room) => room.is_public && isOpen(room) && room.player_ids.length < room.max_players)

/**
 * Finished games count even if they were private, unlike those under activeNow. With 3 finished
 * rooms and 1 finished raffle, draws are 211 + 1 = 212 and the total is 9410 + 14,295 + 3 + 212 =
 * 23,920.
 */
function statsOf(world: World, onlineNow: number): PublicStats {
  const { users, rooms, raffles } = world
  const played = rooms.filter(({ status }) => status === 'finished')
  const draws = PAST.raffles + raffles.filter(({ status }) => status === 'finished').length
  // Payouts of rooms played in another currency are left out, as they cannot be added to Fires.
  const firePots = played.filter(({ mode }) => mode === 'fires').map(({ paid_out }) => paid_out)
  return {
    users: { active7Days: PAST.activeUsers + users.length, onlineNow },
    games: {
      playedLast30Days: {
        total: PAST.bingo + PAST.otherGames + played.length + draws,
        bingo: PAST.bingo + played.filter(isBingoRoom).length,
        raffles: draws,
      },
      activeNow: { bingo: joinableRooms(world).length, raffles: runningRaffles(world).length },
    },
    economy: {
      totalFiresCirculation: addUp([PAST.fires, ...users.map((user) => user.fires_balance)]),
      totalCoinsCirculation: addUp([PAST.coins, ...users.map((user) => user.coins_balance)]),
    },
    prizes: { distributedLast30Days: addUp([PAST.prizes, ...firePots]) },
  }
}

function summaryOf({ fiat }: World, store: Store, product: Product): PublicProductSummary {
  const { id, name, description, image_url, accepts_fires } = product
  // As in the shop, where the options may have the only price.
  const price_usdt = onePressOf(product).priceUsd
  // The shop calculates Fires from dollars; a product's own price in Fires counts only for a QR at
  // the till.
  const fires = cents(price_usdt * Number(fiat.config?.fires_per_usdt))
  // A product that does not accept Fires shows 0 instead of the calculated price. At 100 Fires per
  // dollar, one that accepts them and costs 2.5 shows 250.
  return {
    id,
    name,
    description,
    image_url,
    price_usdt,
    price_fires: accepts_fires ? fires : 0,
    store_slug: store.slug,
    store_name: store.name,
    store_logo_url: store.logo_url,
  }
}

/**
 * Draws one random key per item and sorts by it. A comparator that returned random results would
 * contradict itself between calls and skew the order. The given array stays as it is.
 */
const shuffled = <Item>(items: Item[]) =>
  items
    .map((item) => ({ item, place: Math.random() }))
    .toSorted((a, b) => a.place - b.place)
    .map(({ item }) => item)

/** The pages that visitors can read. */
export const publicSite: Family = {
  state: publicSiteState,
  routes(router, backend) {
    const { world } = backend

    router.get('/public/stats', (_req, res) => {
      res.json({ success: true, data: statsOf(world, backend.onlineNow()) })
    })
    router.get('/public/random-products', (req, res) => {
      const all = world.stores
        .filter(isListed)
        .flatMap((store) => onSale(store).map((product) => summaryOf(world, store, product)))
      // Shuffles before cutting, so that products of later stores have the same chance as those of
      // the first. A missing, zero or unreadable limit means 12.
      res.json({ success: true, products: shuffled(all).slice(0, Number(req.query.limit) || 12) })
    })
    router.get('/public/changelog', (_req, res) => {
      // ISO dates in UTC sort as text in order of time, and comparing b with a puts the newest
      // first.
      const entries = world.changelog
        .filter(({ is_published }) => is_published)
        .toSorted((a, b) => (b.created_at ?? '').localeCompare(a.created_at ?? ''))
      res.json({ entries })
    })
    router.get('/bingo/rooms', (_req, res) => {
      // Two different modes meet here: the round's mode goes out as mode, while the room's own
      // mode is its currency and goes out as currency_type.
      const rooms = joinableRooms(world).map(
        ({ id, code, name, bingo, player_ids, pot, mode }): PublicBingoRoom => ({
          id,
          code,
          name,
          mode: bingo.round.mode,
          player_count: player_ids.length,
          total_pot: pot,
          currency_type: mode,
        }),
      )
      res.json({ rooms })
    })
    // Translates stored raffles into the public shape, where "active" is called "open". Modes
    // other than coins, prize raffles included, are shown with their price in Fires.
    router.get('/raffles', (req, res) => {
      // Any status other than "active" is ignored and gives all listed raffles, finished ones too.
      const raffles = (req.query.status === 'active' ? runningRaffles(world) : listedRaffles(world))
        .slice(0, Number(req.query.limit) || 50)
        .map(
          ({
            code,
            name,
            status,
            mode,
            description,
            entryPriceFire,
            entryPriceCoin,
          }): PublicRaffle => ({
            code,
            title: name,
            status: status === 'active' ? 'open' : status,
            prize_description: description,
            ticket_price: mode === 'coins' ? entryPriceCoin : entryPriceFire,
            currency_type: mode === 'coins' ? 'coins' : 'fires',
          }),
        )
      res.json({ data: { raffles } })
    })
  },
}
