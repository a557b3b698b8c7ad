import { addUp, type Coin, firesOf } from '../server/money.ts'
import type { World } from '../server/world.ts'

/** Wallets, pots and the platform's share, less what it gave out anew: no game may change this sum. */
export const moneyIn = ({ users, rooms, house, treasury }: World, coin: Coin): number =>
  addUp([
    ...users.map((user) => user[`${coin}_balance`]),
    ...rooms.filter(({ mode }) => mode === coin).map(({ pot }) => pot),
    coin === 'coins' ? house.coins : firesOf(treasury.commissions) - treasury.emitted,
  ])
