/*
 * Answers the console's call for platform figures by going through the records in the world again
 * each time, so no total is kept here. The route hands the world to statsOf, which counts users,
 * raffles, bingo rooms and planets itself. It takes the Fires supply from supplyOf and the tower
 * defence income from paidForDefence. None of these functions changes a record.
 */
import type { AdminStats, FiresSupply } from '@/admin/platformRecords'
import { isBingoRoom } from '../games/bingo/room.ts'
import { isOpen } from '../games/room.ts'
import type { Family } from '../server/backend.ts'
import { addUp, cents, type Coin, sumOf } from '../server/money.ts'
import { DAY_MS } from '../server/storeDays.ts'
import { firesHeld } from '../server/treasury.ts'
import type { World } from '../server/world.ts'

/** The largest number of Fires that may ever exist. */
const MOST_FIRES = 10_000_000

function supplyOf(world: World): FiresSupply {
  // Games, rides and claims are set apart as reserved, and the other keys that firesHeld returns
  // fall into platform. A new key there counts as circulating unless it is also named here.
  const { users, stores, games, rides, claims, ...platform } = firesHeld(world)
  const breakdown = { users, stores, platform: addUp(Object.values(platform)) }
  // An open withdrawal is burned already, but its Fires may come back.
  const withdrawals = sumOf(
    world.redeems.filter(({ status }) => status === 'pending'),
    ({ fires_amount }) => Number(fires_amount),
  )
  // Pending withdrawals move from burned to reserved: with 500 burned and 120 of them pending, the
  // answer says 380 burned and adds 120 to the reserve.
  return {
    total_max: MOST_FIRES,
    total_emitted: world.treasury.emitted,
    total_circulating: addUp(Object.values(breakdown)),
    total_burned: cents(world.treasury.burned - withdrawals),
    total_reserved: addUp([games, rides, claims, withdrawals]),
    breakdown,
  }
}

/** The money that players spent on planets, towers and forges. */
const paidForDefence = ({ movements }: World, coin: Coin) =>
  -sumOf(
    movements.filter(({ currency, type, amount }) => {
      // Spending is a negative amount, so the sum is negated at the end: -50 and -30 give 80.
      // Positive amounts are left out, not subtracted.
      return currency === coin && type.startsWith('td_') && Number(amount) < 0
    }),
    ({ amount }) => Number(amount),
  )

function statsOf(world: World): Required<AdminStats> {
  const { users, raffles, rooms, planets } = world
  // These two sums hold users' balances only, so the Fires figure here can be lower than
  // total_circulating, which adds stores and the platform.
  const coins = sumOf(users, ({ coins_balance }) => coins_balance)
  const fires = sumOf(users, ({ fires_balance }) => fires_balance)
  // The window ends now and isn't a calendar day, so the active count can fall between two calls
  // without a new record.
  const yesterday = Date.now() - DAY_MS
  return {
    users: {
      total_users: users.length,
      active_users_24h: users.filter(
        ({ last_seen_at }) => Date.parse(last_seen_at ?? '') > yesterday,
      ).length,
    },
    supply: supplyOf(world),
    economy: {
      total_coins_circulation: coins,
      total_fires_circulation: fires,
      avg_coins_balance: cents(coins / users.length),
      avg_fires_balance: cents(fires / users.length),
    },
    games: {
      active_raffles: raffles.filter(({ status }) => status === 'active').length,
      active_bingo_rooms: rooms.filter((room) => isBingoRoom(room) && isOpen(room)).length,
    },
    tower_defense: {
      total_planets: planets.length,
      total_buildings: planets.flatMap(({ buildings }) => buildings).length,
      total_revenue_coins: paidForDefence(world, 'coins'),
      platform_market_revenue_fires: paidForDefence(world, 'fires'),
    },
  }
}

/** The platform's figures, all counted from its records. */
export const adminStats: Family = {
  routes(router, { world }) {
    router.get('/admin/stats', (_req, res) => {
      res.json(statsOf(world))
    })
  },
}
