import { addUp, cents, sumOf } from './money.ts'
import type { World } from './world.ts'

export type CommissionSource =
  | 'withdrawal'
  | 'transfer'
  | 'bingo_room'
  | 'raffle_fire_room'
  | 'store'
  | 'transport'

/** What the platform earned with one operation. Below 0 its bank lost to the players. */
export interface WaitingCommission {
  source: CommissionSource
  operation_type: string
  fires: number
}

/** Movements of a wallet whose other side is no wallet, pot or store. */
const BEYOND_THE_PLATFORM: Record<string, 'emitted' | 'burned'> = {
  fire_purchase: 'emitted',
  gift: 'emitted',
  td_prize: 'emitted',
  market_redeem: 'burned',
  experience_purchase: 'burned',
  td_planet: 'burned',
  td_forge: 'burned',
  td_upgrade: 'burned',
  // The platform sells some items itself. Between two people, the sale takes the burning back.
  item_purchase: 'burned',
  item_sale: 'burned',
}

/** Where every Fire came from and went: `firesHeld` always adds up to `emitted` less `burned`. */
export class Books {
  emitted = 0
  burned = 0
  /** Not shared out yet. */
  readonly commissions: WaitingCommission[] = []

  emit(fires: number): void {
    this.emitted = cents(this.emitted + fires)
  }

  burn(fires: number): void {
    this.burned = cents(this.burned + fires)
  }

  /** The platform keeps these Fires, which somebody has just paid. */
  collect(source: CommissionSource, operation_type: string, fires: number): void {
    if (fires !== 0) this.commissions.push({ source, operation_type, fires: cents(fires) })
  }

  /** What came into a wallet or, below 0, went out of it. */
  noteMovement(type: string, fires: number): void {
    const side = BEYOND_THE_PLATFORM[type]
    if (side === 'emitted') this.emit(fires)
    if (side === 'burned') this.burn(-fires)
  }
}

/** All Fires there are, by who holds them. */
export function firesHeld({ users, storeAccounts, rooms, raffles, rides, books }: World) {
  const openRaffles = raffles.filter(({ mode, status }) => mode !== 'coins' && status === 'active')
  return {
    users: sumOf(users, ({ fires_balance }) => fires_balance),
    stores: sumOf(Object.values(storeAccounts), ({ balance }) => balance),
    games: addUp([
      ...rooms.filter(({ mode }) => mode === 'fires').map(({ pot }) => pot),
      ...openRaffles.flatMap(({ tickets }) => [...tickets.values()].map(({ paid }) => paid)),
    ]),
    rides: sumOf(rides, ({ held_fires }) => held_fires),
    commissions: sumOf(books.commissions, ({ fires }) => fires),
  }
}
