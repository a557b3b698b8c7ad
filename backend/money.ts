import { randomUUID } from 'node:crypto'
import type { WalletTransaction } from '@/wallet/records'
import { refuse } from './refusal.ts'
import type { StoredUser, World } from './world.ts'

export type Coin = 'fires' | 'coins'

export interface Movement extends WalletTransaction {
  user_id: string
  currency: Coin
}

/** Whole cents, so that sums of amounts stay exact. */
export const cents = (amount: number) => Math.round(amount * 100) / 100

/** Moves money into (or, below 0, out of) a wallet and leaves its line in the history. */
export function move(
  world: World,
  user: StoredUser,
  currency: Coin,
  amount: number,
  type: string,
  description: string,
): Movement {
  const field = `${currency}_balance` as const
  const balance = cents(user[field] + amount)
  if (balance < 0) return refuse(400, 'Balance insuficiente')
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
  }
  world.movements.unshift(movement)
  return movement
}
