/*
 * Answers two reads for a store's staff: its balance of Fires with its wallet address, and how its
 * subscription stands. Both handlers check the staff member before they read the store, and
 * neither writes to `world`.
 */
import type { StoreSubscriptionStatus, StoreWallet } from '@/store/storeWallet'
import type { Family } from './backend.ts'
import { walletOf } from './people.ts'
import { DAY_MS } from './storeDays.ts'

const GRACE_DAYS = 5

/** A store's Fires, and how its subscription stands. */
export const storeWallet: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/wallet', (req, res) => {
      backend.staffOf(req, req.params.id)
      const store = {
        name: backend.storeOf(req.params.id).name,
        fires_wallet_balance: world.storeFires.get(req.params.id) ?? 0,
        store_wallet_address: walletOf(req.params.id),
      }
      res.json({ store, transactions: [] } satisfies StoreWallet)
    })

    router.get('/store/:id/subscription/status', (req, res) => {
      backend.staffOf(req, req.params.id)
      const { subscription_status, subscription_next_due_date: due } = backend.storeOf(
        req.params.id,
      )
      // Rounds up: a due date 36 hours ahead gives 2, and one 36 hours past gives -1. Without a
      // due date it stays null.
      const daysUntilDue = due ? Math.ceil((Date.parse(due) - Date.now()) / DAY_MS) : null
      // `daysInGrace` is what is left of the grace period: 3 days overdue gives 5 - 3 = 2, and 5
      // or more gives 0. Before the due date, or without one, it is the full 5.
      const data: StoreSubscriptionStatus = {
        status: (subscription_status as StoreSubscriptionStatus['status']) ?? 'active',
        daysUntilDue,
        daysInGrace: Math.max(0, GRACE_DAYS + Math.min(0, daysUntilDue ?? 0)),
        annualDueDate: due,
      }
      res.json({ data })
    })
  },
}
