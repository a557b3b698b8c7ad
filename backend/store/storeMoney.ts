import { randomUUID } from 'node:crypto'
import type { WireId } from '@/core/wire'
import type {
  StoreExternalWithdrawal,
  StoreSubscriptionReceipt,
  StoreWalletTransaction,
} from '@/store/money/storeWallet'
import { cents } from '../server/money.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import type { StoredOrder } from './storedOrder.ts'

/** A store's Fires and what it owes; every list newest first. */
export interface StoreAccount {
  balance: number
  /** Below 0 it had paid for sales that were refunded since: its next ones owe less. */
  owedToPlatform: number
  /** By the seller's user id. */
  owedToSellers: Record<string, number>
  transactions: StoreWalletTransaction[]
  /** The amounts that were deposited, by their `client_operation_id`. */
  deposits: Map<string, number>
  withdrawals: StoreExternalWithdrawal[]
  monthlyCommission: number
  receipts: StoreSubscriptionReceipt[]
}

export interface StoreMoneyState {
  storeAccounts: Record<string, StoreAccount>
}

declare module '../server/world.ts' {
  interface World extends StoreMoneyState {}
}

const newAccount = (): StoreAccount => ({
  balance: 0,
  owedToPlatform: 0,
  owedToSellers: {},
  transactions: [],
  deposits: new Map(),
  withdrawals: [],
  monthlyCommission: 0,
  receipts: [],
})

const PAST_MOVEMENTS = [
  ['order_sale', 420, 2],
  ['pos_change_to_fires', -35, 5],
  ['order_sale', 1180, 26],
  ['withdraw_to_owner', -5000, 50],
  ['owner_deposit', 2000, 120],
] as const

export const storeMoneyState = (): StoreMoneyState => ({
  storeAccounts: {
    [STORES.espiga.id]: {
      ...newAccount(),
      balance: 18_450,
      owedToPlatform: 265.3,
      owedToSellers: { [PEOPLE.sofia.id]: 120 },
      transactions: PAST_MOVEMENTS.map(([type, amount_fires, hoursAgo]) => ({
        id: randomUUID(),
        type,
        amount_fires,
        created_at: new Date(Date.now() - hoursAgo * 3_600_000).toISOString(),
        order_id: type === 'order_sale' ? randomUUID() : null,
      })),
      monthlyCommission: 450,
      receipts: [{ receipt_number: 'REC-000001', amount: 12_380 }],
    },
    [STORES.brisa.id]: { ...newAccount(), balance: 1200 },
  },
})

export const accountOf = ({ storeAccounts }: World, storeId: WireId): StoreAccount =>
  (storeAccounts[storeId] ??= newAccount())

/** Moves Fires into (or, below 0, out of) a store's wallet and leaves their line. */
export function moveStoreFires(
  account: StoreAccount,
  amount_fires: number,
  type: string,
  { description, order_id }: { description?: string; order_id?: WireId } = {},
): void {
  const balance = cents(account.balance + amount_fires)
  if (balance < 0) return refuse(400, 'Saldo insuficiente en la billetera de la tienda')
  account.balance = balance
  account.transactions.unshift({
    id: randomUUID(),
    type,
    amount_fires,
    metadata: { description },
    created_at: new Date().toISOString(),
    order_id,
  })
}

/** What an order has to say of its Fires; it may not have an id yet. */
type FiresSale = Pick<StoredOrder, 'store_id' | 'commission_percentage'> & { id?: WireId }

const shareOf = ({ commission_percentage }: FiresSale, fires: number) =>
  (fires * commission_percentage) / 100

/** A sale in Fires, of which the platform is owed its share. */
export function takeSale(world: World, order: FiresSale, fires: number): void {
  const account = accountOf(world, order.store_id)
  moveStoreFires(account, fires, 'order_sale', { order_id: order.id })
  account.owedToPlatform = cents(account.owedToPlatform + shareOf(order, fires))
}

/** Refuses when the store no longer has the Fires. */
export function refundSale(world: World, order: StoredOrder, fires: number): void {
  const account = accountOf(world, order.store_id)
  moveStoreFires(account, -fires, 'order_refund', {
    order_id: order.id,
    description: 'Reembolso de un pedido',
  })
  account.owedToPlatform = cents(account.owedToPlatform - shareOf(order, fires))
}

/** Below zero it takes a commission back, as far as that wasn't paid out yet. */
export function oweSeller(world: World, storeId: WireId, sellerId: string, fires: number): void {
  const { owedToSellers } = accountOf(world, storeId)
  owedToSellers[sellerId] = Math.max(0, cents((owedToSellers[sellerId] ?? 0) + fires))
}
