import { cents, type Coin } from '../server/money.ts'
import type { World } from '../server/world.ts'

/** Wallets, pots and the platform's share together: no game may change this sum. */
export const moneyIn = ({ users, rooms, house }: World, coin: Coin): number =>
  cents(
    [
      ...users.map((user) => user[`${coin}_balance`]),
      ...rooms.filter(({ mode }) => mode === coin).map(({ pot }) => pot),
    ].reduce((sum, amount) => sum + amount, house[coin]),
  )
