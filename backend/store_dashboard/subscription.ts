import { toNumber } from '@/core/numbers'
import type { StoreSubscriptionStatus } from '@/store/money/storeWallet'
import { tellNewTerms } from '../admin/storeSettings.ts'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS, startOf, storeDayOf } from '../server/storeDays.ts'
import { ownersOf } from '../server/stores.ts'
import type { StoredStore } from '../server/world.ts'
import { moveStoreFires, type StoreAccount } from '../store/storeMoney.ts'
import { asManager, asStaff } from './storeWallet.ts'

const ANNUAL_FIRES = 12_000
/** How many days before the end of a year the next one can be paid. */
const RENEWAL_DAYS = 30
const GRACE_DAYS = 5

/** Days until the subscription ends, by the calendar: on the last day 0, at any hour. */
function daysUntilDueOf({ subscription_next_due_date: due }: StoredStore): number | null {
  const dayAt = (moment: string | number) => Date.parse(storeDayOf(moment))
  return due ? (dayAt(startOf(due)) - dayAt(Date.now())) / DAY_MS : null
}

/** Whether the next year can be paid. Otherwise, a payment covers only the month's commission. */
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

/** A store's subscription and monthly commission, paid to the platform out of its wallet. */
export const subscription: Family = {
  routes(router, backend) {
    router.get('/store/:id/subscription/status', (req, res) => {
      const { store, account } = asStaff(backend, req)
      res.json({ data: subscriptionOf(store, account) })
    })

    router.get('/store/:id/subscription/receipts', (req, res) => {
      res.json({ data: { receipts: asManager(backend, req).account.receipts } })
    })

    router.post('/store/:id/subscription/pay', (req, res) => {
      const { store, account } = asManager(backend, req)
      const {
        totalDue: amount,
        monthlyCommissionAmount: commission,
        daysUntilDue,
        canAfford,
      } = subscriptionOf(store, account)
      if (amount === 0) return refuse(409, 'Tu suscripción ya está pagada')
      if (!canAfford) refuse(400, 'Saldo insuficiente en la billetera de la tienda')
      // Two separate movements: the commission was already deducted from the profit with each sale,
      // the subscription counts from today.
      if (commission > 0) {
        moveStoreFires(account, -commission, 'commission_payment', {
          description: 'Comisión mensual de plataforma',
        })
      }
      if (amount > commission) {
        moveStoreFires(account, commission - amount, 'subscription', { description: 'Suscripción' })
      }
      const before = { ...store }
      const owners = ownersOf(backend.world, store.id)
      backend.world.treasury.collect('store', 'subscription', amount, owners)
      if (isYearDue(store)) {
        const daysPaid = Math.max(0, daysUntilDue ?? 0) + 365
        store.subscription_next_due_date = new Date(Date.now() + daysPaid * DAY_MS).toISOString()
      }
      account.monthlyCommission = 0
      store.subscription_status = 'active'
      const number = String(account.receipts.length + 1).padStart(6, '0')
      account.receipts.unshift({ receipt_number: `REC-${number}`, amount })
      // Ends the unread message that the store was inactive.
      tellNewTerms(backend, store, before)
      res.json({ success: true })
    })
  },
}
