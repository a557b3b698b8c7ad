import { addUp, type Coin, firesOf } from '../server/money.ts'
import type { World } from '../server/world.ts'

/**
 * All money in wallets, pots and the platform's share, less what that has paid out. No game may
 * change this sum.
 */
export const moneyIn = ({ users, rooms, house, treasury }: World, coin: Coin): number =>
  addUp([
    ...users.map((user) => user[`${coin}_balance`]),
    ...rooms.filter(({ mode }) => mode === coin).map(({ pot }) => pot),
    coin === 'coins' ? house.coins : firesOf(treasury.commissions) - treasury.emitted,
  ])
