/*
 * Shows what the platform has earned, and lets its owner withdraw it or pay due commissions out of
 * a pool. A preview sums up what is due for a source and type; a settlement sets those shares
 * aside and sends each person a message with the amount to claim. Its answer is kept in
 * `poolSettlements` under the client's key, so that a repeated request pays nothing more. Viewing
 * the wallet is the one route here without the check for the owner.
 */
import type {
  PlatformWallet,
  PlatformWithdrawal,
  PoolName,
  PoolSettlement,
  SettlementPreview,
} from '@/admin/platformRecords'
import { countOf, formatAmount, formatFires } from '@/core/format'
import { groupsOf } from '@/core/groups'
import type { Family } from '../server/backend.ts'
import { cents, firesOf } from '../server/money.ts'
import { OWNER_TG_ID } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'
import { dueToPeople, setAside } from '../wallet/settlements.ts'

export interface PlatformWalletState {
  /** The answer to each settlement, by its `client_operation_id`. */
  poolSettlements: Map<string, { message: string }>
}

declare module '../server/world.ts' {
  interface World extends PlatformWalletState {}
}

/**
 * Refuses everybody but the owner. The number alone proves nothing: anybody can enter a free one in
 * their profile.
 */
const checkOwner = ({ roles, tg_id }: StoredUser) =>
  (roles.includes('mavo') && String(tg_id) === OWNER_TG_ID) ||
  refuse(403, 'Solo para el dueño de la plataforma')

/**
 * `Object.hasOwn` keeps inherited names out: with `in`, a pool called `toString` would be found
 * instead of answered with 404.
 */
const poolIn = ({ treasury }: World, name: string): PoolName =>
  Object.hasOwn(treasury.pools, name) ? (name as PoolName) : refuse(404, 'Ese pool no existe')

/**
 * Sums the shares due and counts the people behind them. Shares of 3 and 2 for one person and 5
 * for another give an amount of 10 and a count of 2; a pool of exactly 10 can settle that. If
 * nothing is due, `can_settle` is false.
 */
function previewOf(world: World, pool: PoolName, source = '', type = '') {
  const due = dueToPeople(world, source, type)
  const pending_amount = firesOf(due)
  const pool_balance = world.treasury.pools[pool]
  return {
    can_settle: pending_amount > 0 && pending_amount <= pool_balance,
    pool_balance,
    pending_amount,
    pending_count: groupsOf(due, ({ user_id }) => user_id).length,
  } satisfies SettlementPreview
}

/** Takes Fires out of the platform's wallet, to be paid out elsewhere. */
function withdraw({ treasury }: World, { amount_fires, destination, notes }: PlatformWithdrawal) {
  const fires = cents(amount_fires)
  // Written as a negation so that NaN is refused too: `fires <= 0` is false for NaN, and so is the
  // comparison with the balance that follows.
  if (!(fires > 0)) return refuse(400, 'Escribe cuántos fuegos retiras')
  if (fires > treasury.platformBalance) return refuse(400, 'La billetera no tiene tantos fuegos')
  const description = [destination, notes].filter(Boolean).join(' · ')
  treasury.movePlatformFires(-fires, 'withdrawal', description)
  treasury.burn(fires)
}

/** The platform's own earnings, and the commissions that its owner pays out of the pools. */
export const platformWallet: Family = {
  state: (): PlatformWalletState => ({ poolSettlements: new Map() }),
  routes(router, backend) {
    const { world } = backend

    router.get('/admin/platform-wallet', (_req, res) => {
      const { platformBalance, platformMovements } = world.treasury
      res.json({
        wallet: { fires_balance: platformBalance },
        transactions: platformMovements.slice(0, 100),
      } satisfies PlatformWallet)
    })
    router.post('/admin/platform-wallet/withdraw', (req, res) => {
      checkOwner(backend.userOf(req))
      withdraw(world, req.body as PlatformWithdrawal)
      res.json({ success: true })
    })

    router.get('/admin/platform-wallet/:pool/preview', (req, res) => {
      checkOwner(backend.userOf(req))
      const { source, operation_type } = req.query as Record<string, string>
      const pool = poolIn(world, req.params.pool)
      res.json(previewOf(world, pool, source, operation_type))
    })
    router.post('/admin/platform-wallet/:pool/create-settlement', (req, res) => {
      checkOwner(backend.userOf(req))
      const { source, operation_type, message_text, client_operation_id } =
        req.body as PoolSettlement
      if (!client_operation_id) return refuse(400, 'Falta client_operation_id')
      const done = world.poolSettlements.get(client_operation_id)
      // A known key gets its first answer before the message and pool are looked at, so a repeat
      // moves nothing even if it names another pool.
      if (done) return res.json(done)
      if (!message_text) return refuse(400, 'Falta el mensaje para los usuarios')

      const pool = poolIn(world, req.params.pool)
      // This comes before any message because it refuses when the pool holds too little. Otherwise
      // people would be told of money that the pool can't pay.
      const groups = setAside(world, pool, source, operation_type)
      for (const [userId, shares] of groups) {
        const amount = firesOf(shares)
        deliver(backend, userId, {
          title: 'Comisión por reclamar',
          content: message_text.replaceAll('{{amount}}', formatAmount(amount)),
          message_type: 'comisión',
          metadata: { type: 'settlement_claim', amount, claimed: false },
          shares,
        })
      }
      const paid = firesOf(groups.flatMap(([, shares]) => shares))
      const answer = {
        message: `Enviamos ${countOf(groups.length, 'mensaje')} por ${formatFires(paid)}`,
      }
      // The key is stored last, so a settlement that was refused can be tried again under the same
      // one.
      world.poolSettlements.set(client_operation_id, answer)
      res.json(answer)
    })
  },
}
