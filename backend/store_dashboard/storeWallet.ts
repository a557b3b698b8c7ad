/*
 * Shows a store's wallet and moves its Fires: commissions to the platform and the staff,
 * withdrawals to an owner or a bank, and deposits from the caller's own wallet. Each call gets the
 * store, the user and the account from `asStaff` or `asManager`, and withdrawals are checked
 * before the first movement. Debts stay in the balance until they are paid, so a withdrawal can
 * take only what is left after them. The names behind a movement are kept in `account.payees`
 * under its id, apart from the movement, because more people can read the movements than may see
 * the names.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { formatFires, formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import { dashboardAccessOf } from '@/store/dashboardAccess'
import type {
  ExternalWithdrawalRequest,
  OwnerDepositRequest,
  OwnerWithdrawalRequest,
  StoreExternalWithdrawal,
  StoreWallet,
} from '@/store/money/storeWallet'
import type { WithdrawalOrder } from '@/wallet/payoutQueries'
import type { Backend, Family } from '../server/backend.ts'
import { cents, fiatSnapshot, move } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { employmentOf, ownersOf } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { AN_HOUR } from '../shell/inbox.ts'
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

const sellersPartOf = ({ owedToSellers }: StoreAccount) =>
  cents(Object.values(owedToSellers).reduce((sum, owed) => sum + owed, 0))
/**
 * An amount below 0 counts as no debt, so it cannot offset what the sellers are owed: with -5 for
 * the platform and 20 for sellers, the debt is 20.
 */
const platformsPartOf = ({ owedToPlatform }: StoreAccount) => Math.max(0, owedToPlatform)
const debtOf = (account: StoreAccount) => cents(platformsPartOf(account) + sellersPartOf(account))

/**
 * Tests the amount after `cents`, so one that comes down to 0 is refused, as is NaN. Callers must
 * go on with the returned value, not with the one in the body.
 */
function amountIn({ amount_fires }: { amount_fires: number }): number {
  const amount = cents(amount_fires)
  return amount > 0 ? amount : refuse(400, 'Monto inválido')
}

/**
 * With a balance of 100 and debts of 10 to the platform, 20 to sellers and 15 to drivers, 55 can
 * leave: 55 passes and 56 is refused. It returns nothing and relies on `refuse` to end the call,
 * so it must run before any Fires move.
 */
function checkAvailable(world: World, { id }: StoredStore, amount: number): void {
  const account = accountOf(world, id)
  if (amount > cents(account.balance - debtOf(account) - owedToDrivers(world, id))) {
    refuse(400, 'El monto supera el saldo disponible de la tienda')
  }
}

/** A withdrawal to a bank account. A store enters the bank's name instead of its code. */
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

/**
 * Leaves out the user, the bank order and the worth, which the store's list does not show. `store`
 * is optional because the same list of redeems also holds withdrawals made without a store.
 */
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

/**
 * Tells a store's owners of a withdrawal at once: other staff may make one, and be gone before it
 * is noticed.
 */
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
    sayFor: AN_HOUR,
    metadata: { url: paths.storeWallet(store.slug) },
  }
  // The first is the person who acted, the second the owner who received the Fires; for a
  // withdrawal to a bank the second is undefined.
  tellOwners(backend, store, news, [by, informed])
}

/** The store in a call's address with its wallet. The caller must be on its staff. */
export function asStaff(backend: Backend, req: Request<{ id: string }>) {
  const store = backend.storeOf(req.params.id)
  const user = backend.staffOf(req, store.id)
  return { store, user, account: accountOf(backend.world, store.id) }
}

/**
 * Looks at the user's platform roles and their job in this store together, as either may matter.
 */
const canOpen = (world: World, { store, user }: ReturnType<typeof asStaff>) =>
  dashboardAccessOf(user.roles, employmentOf(world, user, store.id)).canOpenStoreWallet

/** The same, for callers who may open the wallet. */
export function asManager(backend: Backend, req: Request<{ id: string }>) {
  // The staff check runs first, so this 403 concerns people who may read the wallet but not manage
  // it.
  const call = asStaff(backend, req)
  return canOpen(backend.world, call) ? call : refuse(403, 'No tienes permiso para esto')
}

/**
 * A store's wallet. All its staff, and administrators, can read balance and movements; everything
 * else needs `canOpenStoreWallet`.
 */
export const storeWallet: Family = {
  state: storeMoneyState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/wallet', (req, res) => {
      const call = asStaff(backend, req)
      const { store, account } = call
      // Staff who may not open the wallet get an empty map, so they see the same movements without
      // the names.
      const payees = canOpen(world, call) ? account.payees : new Map<WireId, string>()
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
          // The description is put into a copy, so the stored movement stays without names.
          const description = payees.get(movement.id)
          return description ? { ...movement, metadata: { description } } : movement
        }),
      } satisfies StoreWallet)
    })

    router.post('/store/:id/wallet/pay-commissions', (req, res) => {
      const { store, account } = asManager(backend, req)
      if (account.owedToPlatform <= 0) return refuse(400, 'No hay comisión de plataforma pendiente')
      const description = 'Comisión de plataforma'
      // Both this movement and the treasury's entry read the debt, so it may be set to 0 only
      // after them.
      moveStoreFires(account, -account.owedToPlatform, 'commission_payment', { description })
      world.treasury.collect('store', 'order', account.owedToPlatform, ownersOf(world, store.id))
      account.owedToPlatform = 0
      res.json({ success: true })
    })

    router.post('/store/:id/wallet/pay-seller-commissions', (req, res) => {
      const { store, user: payer, account } = asManager(backend, req)
      const owed = sellersPartOf(account)
      if (owed <= 0) return refuse(400, 'No hay comisiones del personal pendientes')
      const description = 'Comisiones del personal'
      // The store's account gets one movement for the whole sum, while each person below gets
      // their own. With 30 and 20 owed, the store shows -50 and the two wallets 30 and 20.
      const { id } = moveStoreFires(account, -owed, 'seller_commission', { description })
      // Sorted with the largest share first, which is also the order of the names in the
      // description.
      const paid = world.users
        .map((user) => ({ user, share: account.owedToSellers[user.id] ?? 0 }))
        .filter(({ share }) => share > 0)
        .toSorted((a, b) => b.share - a.share)
      for (const { user, share } of paid) {
        const why = `Comisión de ${store.name}`
        move(world, user, 'fires', share, 'transfer_in', why)
        // The payer gets their share like the others, but needs no message about their own action.
        if (user.id !== payer.id) tellPaid(backend, user, share, why)
      }
      const names = paid.map(({ user, share }) => `${nameOf(user)} ${formatShortAmount(share)}`)
      account.payees.set(id, `${description}: ${names.join(', ')}`)
      // Cleared last, as the shares above are read from it.
      account.owedToSellers = {}
      res.json({ seller_commissions_paid: owed })
    })

    router.post('/store/:id/wallet/withdraw-to-owner', (req, res) => {
      const { store, user, account } = asManager(backend, req)
      const body = req.body as OwnerWithdrawalRequest
      const amount = amountIn(body)
      const owner = userIn(world, body.target_user_id)
      // The receiver must have a job as owner or admin in this very store. An unknown user and one
      // without a job here are refused alike.
      if (
        !owner ||
        !['owner', 'admin'].includes(employmentOf(world, owner, store.id)?.role ?? '')
      ) {
        return refuse(400, 'Esa persona no es dueña de la tienda')
      }
      // Must come before both movements, so that a refusal leaves the store's and the owner's
      // wallets untouched.
      checkAvailable(world, store, amount)
      const { id } = moveStoreFires(account, -amount, 'withdraw_to_owner')
      account.payees.set(id, `Retiro a dueño: ${nameOf(owner)}`)
      const why = `Retiro de ${store.name}`
      move(world, owner, 'fires', amount, 'transfer_in', why)
      if (owner.id !== user.id) tellPaid(backend, owner, amount, why)
      const to = `la billetera de ${nameOf(owner)}`
      // The owner is passed as `informed`, as `tellPaid` has just told them, unless they made the
      // withdrawal themselves.
      tellOfWithdrawal(backend, store, user, amount, { to, informed: owner })
      res.json({ amount_fires: amount })
    })

    router.post('/store/:id/wallet/deposit-from-owner', (req, res) => {
      const { store, user, account } = asManager(backend, req)
      const body = req.body as OwnerDepositRequest
      // The key makes a repeated call harmless: if 50 was deposited under a key, sending that key
      // again moves nothing and answers 50, even when the body now names another amount. Keys are
      // kept per store account.
      const key = body.client_operation_id || refuse(400, 'Falta client_operation_id')
      if (!account.deposits.has(key)) {
        const amount = amountIn(body)
        // The Fires leave the caller's wallet first. If that throws, the store is not credited and
        // the key is not recorded, so the same key can be tried again.
        move(world, user, 'fires', -amount, 'transfer_out', `Recarga de ${store.name}`)
        const { id } = moveStoreFires(account, amount, 'owner_deposit')
        account.payees.set(id, `Recarga desde dueño: ${nameOf(user)}`)
        account.deposits.set(key, amount)
      }
      res.json({ amount_fires: account.deposits.get(key) })
    })

    router.get('/store/:id/wallet/external-withdrawals', (req, res) => {
      const { store } = asManager(backend, req)
      // Redeems of all stores and users share one list; those without a store do not match.
      const asked = world.redeems.filter((redeem) => sameId(redeem.store?.id, store.id))
      res.json({ withdrawals: pageOf(asked, req.query).map(toExternalWithdrawal) })
    })

    router.post('/store/:id/wallet/external-withdrawals', (req, res) => {
      const { store, user, account } = asManager(backend, req)
      const body = req.body as ExternalWithdrawalRequest
      const amount = amountIn(body)
      checkAvailable(world, store, amount)
      // The Fires leave the wallet at once, so that nobody can withdraw them twice.
      const description = 'Retiro fuera de la plataforma'
      const { id } = moveStoreFires(account, -amount, 'external_withdrawal', { description })
      account.payees.set(id, `${description}, pedido por ${nameOf(user)}`)
      world.treasury.burn(amount)
      const { payout_details } = body
      // Records the request as pending under the person who asked, with the store's id so that the
      // list above finds it. `worth` is taken now, so it belongs to the moment of the request.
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
      // Added at the front, so the newest withdrawal comes first in the list.
      world.redeems.unshift(redeem)
      const { bank, id_number, phone, account: number } = payout_details
      // Details that were not given are dropped along with their separator: a bank and an account
      // number alone become two parts with one dot between them.
      const to = [bank, id_number, phone, number].filter(Boolean).join(' · ')
      tellOfWithdrawal(backend, store, user, amount, { to })
      res.json({ withdrawal: toExternalWithdrawal(redeem) })
    })
  },
}
