import { randomUUID } from 'node:crypto'
import { formatFires } from '@/core/format'
import type { WireId } from '@/core/wire'
import type { StoreSubscriptionReceipt, StoreWalletTransaction } from '@/store/money/storeWallet'
import { cents } from '../server/money.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import { seededStores } from './catalogue.ts'
import { firstOf } from './corrections.ts'
import { commissionOn } from './sales.ts'
import { staffShareIn, staffSharesOf } from './staffShares.ts'
import type { StoredOrder } from './storedOrder.ts'

/** A store's Fires and what it owes; every list newest first. */
export interface StoreAccount {
  balance: number
  /** Below 0 after refunds: the store has paid the platform too much, and owes less for its next sales. */
  owedToPlatform: number
  /** By the user id of the earner. */
  owedToSellers: Record<string, number>
  transactions: StoreWalletTransaction[]
  /**
   * The person paid by a movement, by its id. Kept apart: all staff read the movements, but not
   * each other's pay.
   */
  payees: Map<WireId, string>
  /** The amounts that were deposited, by their `client_operation_id`. */
  deposits: Map<string, number>
  monthlyCommission: number
  receipts: StoreSubscriptionReceipt[]
  /** Whether the store could pay drivers at the last check. */
  paysDrivers?: boolean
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
  payees: new Map(),
  deposits: new Map(),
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
    // Stores need Fires to pay their drivers.
    ...Object.fromEntries(
      seededStores()
        .filter(({ can_do_delivery }) => can_do_delivery)
        .map(({ id }) => [id, { ...newAccount(), balance: 8000 }]),
    ),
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

/** Moves Fires into a store's wallet (below 0: out of it), and gives the line that it adds there. */
export function moveStoreFires(
  account: StoreAccount,
  amount_fires: number,
  type: string,
  { description, order_id }: { description?: string; order_id?: WireId } = {},
): StoreWalletTransaction {
  const balance = cents(account.balance + amount_fires)
  if (balance < 0) {
    return refuse(
      400,
      `A la billetera de la tienda le faltan ${formatFires(-balance)}. Recárgala en «Billetera Fuegos», en el panel de tu tienda.`,
    )
  }
  account.balance = balance
  const movement = {
    id: randomUUID(),
    type,
    amount_fires,
    metadata: { description },
    created_at: new Date().toISOString(),
    order_id,
  }
  account.transactions.unshift(movement)
  return movement
}

/** An order as a movement names it: by its number, for the store's bookkeeping. */
export type NamedOrder = Pick<StoredOrder, 'id' | 'store_id' | 'invoice_number'>

export function takeSale(world: World, order: NamedOrder, fires: number): void {
  moveStoreFires(accountOf(world, order.store_id), fires, 'order_sale', {
    order_id: order.id,
    description: `Venta en tienda, factura #${order.invoice_number}`,
  })
}

/** Refuses when the store no longer has the Fires. */
export function refundSale(world: World, order: StoredOrder, fires: number): void {
  moveStoreFires(accountOf(world, order.store_id), -fires, 'order_refund', {
    order_id: order.id,
    description: `Reembolso de la factura #${order.invoice_number}`,
  })
}

export const sellerCommissionFires = (order: StoredOrder) =>
  cents(staffShareIn(order) * order.rates.fires)

/** Charges a store the commissions of a paid sale (or takes them back): the same sums that reports deduct. */
function oweCommissions(world: World, order: StoredOrder, sign: 1 | -1): void {
  const account = accountOf(world, order.store_id)
  const platforms = cents(commissionOn([order]) * order.rates.fires)
  account.owedToPlatform = cents(account.owedToPlatform + sign * platforms)
  // A share that was already paid out stays with the staff and remains a cost. It counts towards
  // the corrections of the sale, however many follow.
  const kept = (firstOf(world, order).kept_by_staff ??= {})
  for (const [earner, share] of Object.entries(order.staff_shares ?? {})) {
    const before = kept[earner] ?? 0
    const counted = sign > 0 ? before : 0
    const due = sign * cents(share * order.rates.fires) - counted
    const owed = cents((account.owedToSellers[earner] ?? 0) + due)
    account.owedToSellers[earner] = Math.max(0, owed)
    kept[earner] = cents(before - counted + Math.max(0, -owed))
  }
}

export const chargeCommissions = (world: World, order: StoredOrder) =>
  oweCommissions(world, order, 1)
export const takeBackCommissions = (world: World, order: StoredOrder) =>
  oweCommissions(world, order, -1)

/** Gives the staff's share of an order to somebody else, even after the order was paid. */
export function giveShareTo(
  world: World,
  order: StoredOrder,
  earner: Pick<StoredOrder, 'served_by' | 'seller_id'>,
): void {
  const isPaid = order.payment_status === 'paid'
  const shares = staffSharesOf(world, { ...order, ...earner })
  const namesIn = (all: object = {}) => Object.keys(all).toSorted().join()
  const isTheirs = namesIn(shares) === namesIn(order.staff_shares)
  if (isPaid && !isTheirs) takeBackCommissions(world, order)
  Object.assign(order, earner)
  // With the same earner nothing changes: a share that was paid out must not be due again.
  if (isTheirs) return
  order.staff_shares = shares
  if (isPaid) chargeCommissions(world, order)
}
