import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { formatFires, formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import type {
  ExternalWithdrawalRequest,
  OwnerDepositRequest,
  OwnerWithdrawalRequest,
  StoreExternalWithdrawal,
  StoreSubscriptionStatus,
  StoreWallet,
} from '@/store/money/storeWallet'
import type { WithdrawalOrder } from '@/wallet/payoutQueries'
import type { Backend, Family } from '../server/backend.ts'
import { cents, fiatSnapshot, move } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS, startOf, storeDayOf } from '../server/storeDays.ts'
import { employmentOf, ownersOf } from '../server/stores.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { owedToDrivers } from '../store/delivery.ts'
import {
  accountOf,
  moveStoreFires,
  type StoreAccount,
  storeMoneyState,
} from '../store/storeMoney.ts'
import { tellOwners } from '../store/tellOwners.ts'
import { tellPaid } from '../store/tellPaid.ts'
import type { StoredRedeem } from '../wallet/requests.ts'

const ANNUAL_FIRES = 12_000
/** So long before a year ends, the next one can be paid. */
const RENEWAL_DAYS = 30
const GRACE_DAYS = 5

const sellersPartOf = ({ owedToSellers }: StoreAccount) =>
  cents(Object.values(owedToSellers).reduce((sum, owed) => sum + owed, 0))
const platformsPartOf = ({ owedToPlatform }: StoreAccount) => Math.max(0, owedToPlatform)
const debtOf = (account: StoreAccount) => cents(platformsPartOf(account) + sellersPartOf(account))

function amountIn({ amount_fires }: { amount_fires: number }): number {
  const amount = cents(amount_fires)
  return amount > 0 ? amount : refuse(400, 'Monto inválido')
}

function checkAvailable(world: World, { id }: StoredStore, amount: number): void {
  const account = accountOf(world, id)
  if (amount > cents(account.balance - debtOf(account) - owedToDrivers(world, id))) {
    refuse(400, 'El monto supera el saldo disponible de la tienda')
  }
}

/** Counted from day to day, as its owner counts: the last one has none left, at any hour. */
function daysUntilDueOf({ subscription_next_due_date: due }: StoredStore): number | null {
  const dayAt = (moment: string | number) => Date.parse(storeDayOf(moment))
  return due ? (dayAt(startOf(due)) - dayAt(Date.now())) / DAY_MS : null
}

/** Who pays a month's commission doesn't buy another year with it. */
const isYearDue = (store: StoredStore) =>
  store.subscription_status !== 'active' || (daysUntilDueOf(store) ?? 0) <= RENEWAL_DAYS

function subscriptionOf(store: StoredStore, account: StoreAccount) {
  const daysUntilDue = daysUntilDueOf(store)
  const graceDays = toNumber(store.subscription_grace_period_days, GRACE_DAYS)
  const daysInGrace = Math.max(0, graceDays + Math.min(0, daysUntilDue ?? 0))
  const totalDue = cents((isYearDue(store) ? ANNUAL_FIRES : 0) + account.monthlyCommission)
  return {
    status: (store.subscription_status as StoreSubscriptionStatus['status']) ?? 'active',
    daysUntilDue,
    daysInGrace,
    annualDueDate: store.subscription_next_due_date,
    annualAmountFires: ANNUAL_FIRES,
    monthlyCommissionAmount: account.monthlyCommission,
    totalDue,
    canAfford: totalDue > 0 && account.balance >= totalDue,
  } satisfies StoreSubscriptionStatus
}

/** A store types its bank's name, not its code. */
const bankOrder = (
  fires_amount: number,
  { id_number, phone, bank }: ExternalWithdrawalRequest['payout_details'],
): WithdrawalOrder => ({
  payout_method: 'bs',
  fires_amount,
  cedula: id_number ?? '',
  telefono: phone ?? '',
  bank_name: bank ?? '',
  bank_code: '',
  wallet_address: '',
  network: 'TRON',
})

const nameOf = ({ display_name, username }: StoredUser) => display_name || username

const toExternalWithdrawal = ({
  id,
  fires_amount,
  store,
  status,
  created_at,
}: StoredRedeem): StoreExternalWithdrawal => ({
  id,
  amount_fires: fires_amount,
  payout_details: store?.payout_details,
  status,
  created_at,
})

/** An admin of the store takes its Fires too, and may be gone before an owner looks at the wallet. */
function tellOfWithdrawal(
  backend: Backend,
  store: StoredStore,
  by: StoredUser,
  amount: number,
  { to, informed }: { to: string; informed?: StoredUser },
): void {
  const news = {
    title: `Salen ${formatFires(amount)} de ${store.name}`,
    content: `${nameOf(by)} los retiró. Van a: ${to}. Si no lo acordaron, escribe a soporte.`,
    message_type: 'retiro',
    metadata: { url: paths.storeWallet(store.slug) },
  }
  tellOwners(backend, store, news, [by, informed])
}

/**
 * A store's wallet and subscription. All its staff, and administrators, read balance and
 * movements; the rest takes `canOpenStoreWallet`.
 */
export const storeWallet: Family = {
  state: storeMoneyState,
  routes(router, backend) {
    const { world } = backend
    const asStaff = (req: Request<{ id: string }>) => {
      const store = backend.storeOf(req.params.id)
      return { store, user: backend.staffOf(req, store.id), account: accountOf(world, store.id) }
    }
    const canOpen = ({ store, user }: ReturnType<typeof asStaff>) =>
      dashboardAccessOf(user.roles, employmentOf(world, user, store.id)).canOpenStoreWallet
    const asManager = (req: Request<{ id: string }>) => {
      const call = asStaff(req)
      return canOpen(call) ? call : refuse(403, 'No tienes permiso para esto')
    }

    router.get('/store/:id/wallet', (req, res) => {
      const call = asStaff(req)
      const { store, account } = call
      const payees = canOpen(call) ? account.payees : new Map<WireId, string>()
      res.json({
        store: {
          name: store.name,
          fires_wallet_balance: account.balance,
          fires_commission_payable: debtOf(account),
          fires_commission_payable_platform: platformsPartOf(account),
          fires_commission_payable_sellers: sellersPartOf(account),
          fires_payable_drivers: owedToDrivers(world, store.id),
          store_wallet_address: walletOf(String(store.id)),
        },
        transactions: pageOf(account.transactions, req.query).map((movement) => {
          const description = payees.get(movement.id)
          return description ? { ...movement, metadata: { description } } : movement
        }),
      } satisfies StoreWallet)
    })

    router.post('/store/:id/wallet/pay-commissions', (req, res) => {
      const { store, account } = asManager(req)
      if (account.owedToPlatform <= 0) return refuse(400, 'No hay comisión de plataforma pendiente')
      const description = 'Comisión de plataforma'
      moveStoreFires(account, -account.owedToPlatform, 'commission_payment', { description })
      world.treasury.collect('store', 'order', account.owedToPlatform, ownersOf(world, store.id))
      account.owedToPlatform = 0
      res.json({ success: true })
    })

    router.post('/store/:id/wallet/pay-seller-commissions', (req, res) => {
      const { store, user: payer, account } = asManager(req)
      const owed = sellersPartOf(account)
      if (owed <= 0) return refuse(400, 'No hay comisiones del personal pendientes')
      const description = 'Comisiones del personal'
      const { id } = moveStoreFires(account, -owed, 'seller_commission', { description })
      const paid = world.users
        .map((user) => ({ user, share: account.owedToSellers[user.id] ?? 0 }))
        .filter(({ share }) => share > 0)
        .toSorted((a, b) => b.share - a.share)
      for (const { user, share } of paid) {
        const why = `Comisión de ${store.name}`
        move(world, user, 'fires', share, 'transfer_in', why)
        if (user.id !== payer.id) tellPaid(backend, user, share, why)
      }
      const names = paid.map(({ user, share }) => `${nameOf(user)} ${formatShortAmount(share)}`)
      account.payees.set(id, `${description}: ${names.join(', ')}`)
      account.owedToSellers = {}
      res.json({ seller_commissions_paid: owed })
    })

    router.post('/store/:id/wallet/withdraw-to-owner', (req, res) => {
      const { store, user, account } = asManager(req)
      const body = req.body as OwnerWithdrawalRequest
      const amount = amountIn(body)
      const owner = world.users.find(({ id }) => id === body.target_user_id)
      if (
        !owner ||
        !['owner', 'admin'].includes(employmentOf(world, owner, store.id)?.role ?? '')
      ) {
        return refuse(400, 'Esa persona no es dueña de la tienda')
      }
      checkAvailable(world, store, amount)
      const { id } = moveStoreFires(account, -amount, 'withdraw_to_owner')
      account.payees.set(id, `Retiro a dueño: ${nameOf(owner)}`)
      const why = `Retiro de ${store.name}`
      move(world, owner, 'fires', amount, 'transfer_in', why)
      if (owner.id !== user.id) tellPaid(backend, owner, amount, why)
      const to = `la billetera de ${nameOf(owner)}`
      tellOfWithdrawal(backend, store, user, amount, { to, informed: owner })
      res.json({ amount_fires: amount })
    })

    router.post('/store/:id/wallet/deposit-from-owner', (req, res) => {
      const { store, user, account } = asManager(req)
      const body = req.body as OwnerDepositRequest
      const key = body.client_operation_id || refuse(400, 'Falta client_operation_id')
      if (!account.deposits.has(key)) {
        const amount = amountIn(body)
        move(world, user, 'fires', -amount, 'transfer_out', `Recarga de ${store.name}`)
        const { id } = moveStoreFires(account, amount, 'owner_deposit')
        account.payees.set(id, `Recarga desde dueño: ${nameOf(user)}`)
        account.deposits.set(key, amount)
      }
      res.json({ amount_fires: account.deposits.get(key) })
    })

    router.get('/store/:id/wallet/external-withdrawals', (req, res) => {
      const { store } = asManager(req)
      const asked = world.redeems.filter((redeem) => sameId(redeem.store?.id, store.id))
      res.json({ withdrawals: pageOf(asked, req.query).map(toExternalWithdrawal) })
    })

    router.post('/store/:id/wallet/external-withdrawals', (req, res) => {
      const { store, user, account } = asManager(req)
      const body = req.body as ExternalWithdrawalRequest
      const amount = amountIn(body)
      checkAvailable(world, store, amount)
      // At once, or the owners would be offered Fires that are promised already.
      const description = 'Retiro fuera de la plataforma'
      const { id } = moveStoreFires(account, -amount, 'external_withdrawal', { description })
      account.payees.set(id, `${description}, pedido por ${nameOf(user)}`)
      world.treasury.burn(amount)
      const { payout_details } = body
      const redeem: StoredRedeem = {
        id: randomUUID(),
        user_id: user.id,
        store: { id: store.id, payout_details },
        fires_amount: amount,
        worth: fiatSnapshot(world, amount, 'market_redeem'),
        created_at: new Date().toISOString(),
        status: 'pending',
        order: bankOrder(amount, payout_details),
        bank_account: payout_details.account,
      }
      world.redeems.unshift(redeem)
      const { bank, id_number, phone, account: number } = payout_details
      const to = [bank, id_number, phone, number].filter(Boolean).join(' · ')
      tellOfWithdrawal(backend, store, user, amount, { to })
      res.json({ withdrawal: toExternalWithdrawal(redeem) })
    })

    router.get('/store/:id/subscription/status', (req, res) => {
      const { store, account } = asStaff(req)
      res.json({ data: subscriptionOf(store, account) })
    })

    router.get('/store/:id/subscription/receipts', (req, res) => {
      res.json({ data: { receipts: asManager(req).account.receipts } })
    })

    router.post('/store/:id/subscription/pay', (req, res) => {
      const { store, account } = asManager(req)
      const subscription = subscriptionOf(store, account)
      const { totalDue: amount, monthlyCommissionAmount: commission, daysUntilDue } = subscription
      if (amount === 0) return refuse(409, 'Tu suscripción ya está pagada')
      if (!subscription.canAfford) refuse(400, 'Saldo insuficiente en la billetera de la tienda')
      // Apart: a sale's commission is off the profit since that sale, a subscription since today.
      if (commission > 0) {
        moveStoreFires(account, -commission, 'commission_payment', {
          description: 'Comisión mensual de plataforma',
        })
      }
      if (amount > commission) {
        moveStoreFires(account, commission - amount, 'subscription', { description: 'Suscripción' })
      }
      world.treasury.collect('store', 'subscription', amount, ownersOf(world, store.id))
      if (isYearDue(store)) {
        const daysPaid = Math.max(0, daysUntilDue ?? 0) + 365
        store.subscription_next_due_date = new Date(Date.now() + daysPaid * DAY_MS).toISOString()
      }
      account.monthlyCommission = 0
      store.subscription_status = 'active'
      const number = String(account.receipts.length + 1).padStart(6, '0')
      account.receipts.unshift({ receipt_number: `REC-${number}`, amount })
      res.json({ success: true })
    })
  },
}
