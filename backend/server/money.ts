import { randomUUID } from 'node:crypto'
import type { WalletTransaction } from '@/wallet/records'
import { refuse } from './refusal.ts'
import { checkStoreLevel } from './storeLevel.ts'
import type { StoredUser, World } from './world.ts'

export type Coin = 'fires' | 'coins'

export interface Movement extends WalletTransaction {
  user_id: string
  currency: Coin
}

/** Rounds to whole cents. The tiny addition corrects products such as 1.005 × 100 = 100.49999…. */
export const cents = (amount: number) => Math.round(amount * 100 + 1e-7) / 100

export const addUp = (amounts: readonly number[]) =>
  cents(amounts.reduce((sum, amount) => sum + amount, 0))

export const sumOf = <Row>(rows: readonly Row[], amountOf: (row: Row) => number) =>
  addUp(rows.map((row) => amountOf(row)))

export const firesOf = (rows: readonly { fires: number }[]) => sumOf(rows, ({ fires }) => fires)

export interface Worth {
  usdt_equivalent: number
  fiat_amount_ves: number | null
}

/** The worth of a movement of Fires at the present rates. Withdrawals use the official one. */
export function fiatSnapshot({ fiat }: Pick<World, 'fiat'>, fires: number, type: string): Worth {
  const dollars = Math.abs(fires) / Number(fiat.config?.fires_per_usdt || 100)
  const rate = Number((type === 'market_redeem' ? fiat.bcvRate : fiat.operationalRate)?.rate)
  return {
    usdt_equivalent: cents(dollars),
    fiat_amount_ves: rate > 0 ? cents(dollars * rate) : null,
  }
}

/** Moves money into a user's wallet (below 0: out of it) and adds a line to its history. */
export function move(
  world: World,
  user: StoredUser,
  currency: Coin,
  amount: number,
  type: string,
  description: string,
): Movement {
  if (amount < 0) checkStoreLevel(world, user, 'wallet')
  const field = `${currency}_balance` as const
  const balance = cents(user[field] + amount)
  if (balance < 0) return refuse(400, 'Balance insuficiente')
  if (currency === 'fires') world.treasury.noteMovement(type, balance - user[field])
  user[field] = balance
  const movement: Movement = {
    id: randomUUID(),
    user_id: user.id,
    currency,
    type,
    amount,
    description,
    created_at: new Date().toISOString(),
    balance_after: balance,
    ...(currency === 'fires' && fiatSnapshot(world, amount, type)),
  }
  world.movements.unshift(movement)
  return movement
}
