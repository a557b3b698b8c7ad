/*
 * Serves balances, rates, history and transfers between wallets. Its state joins the list of
 * movements and the finished transfers to the state of the rates. A transfer passes its checks
 * first, then takes Fires from the sender, credits a person or a store, sends the news, hands the
 * fee to the treasury and remembers its answer. Reads of a balance or a history first settle the
 * user's due purchases, so that these already count.
 */
import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { FiatContext } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type { WalletBalance } from '@/core/session/user'
import { snapshotOf } from '@/store/money/rates'
import type { TransactionPage, TransferRequest, WalletLookup } from '@/wallet/records'
import { accountsState } from '../accounts/accounts.ts'
import type { Backend, Family } from '../server/backend.ts'
import { cents, move, type Movement } from '../server/money.ts'
import { walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { fullNameOf } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver } from '../shell/inbox.ts'
import { accountOf, moveStoreFires } from '../store/storeMoney.ts'
import { tellOwners } from '../store/tellOwners.ts'
import { settleDuePayments } from './firePurchases.ts'
import { seedMovements } from './movementSeed.ts'
import {
  bcvHistoryOf,
  captureDueRates,
  noteRatesTold,
  type RatesState,
  ratesState,
} from './rates.ts'

/**
 * The fee comes on top of the amount: the recipient gets the whole amount, and the sender pays
 * both.
 */
interface Transfer {
  success: true
  amount: number
  fee: number
}

export interface EconomyState extends RatesState {
  movements: Movement[]
  /** Finished transfers, by sender's id and `client_operation_id`. */
  transfers: Map<string, Transfer>
}

declare module '../server/world.ts' {
  interface World extends EconomyState {}
}

export function economyState(): EconomyState {
  // Read once, so the seeded movements are priced with the same fiat data that the state keeps.
  const rates = ratesState()
  return {
    movements: seedMovements(accountsState().users, rates.fiat),
    transfers: new Map(),
    ...rates,
  }
}

const TRANSFER_FEE = 0.05

/** Finds the owner of a wallet by its address, or by a person's Telegram number. */
function findWallet({ users, stores }: World, destination: string) {
  const store = stores.find(({ id }) => walletOf(String(id)) === destination)
  // The check for a tg_id keeps a missing one from matching as text: String(null) would equal a
  // destination of 'null'.
  const user = users.find(
    ({ wallet_address, tg_id }) =>
      wallet_address === destination || (tg_id && String(tg_id) === destination),
  )
  return { store, user }
}

function transfer(
  backend: Backend,
  sender: StoredUser,
  request: Partial<TransferRequest>,
): Transfer {
  const { world } = backend
  const { to_wallet_id = '', client_operation_id } = request
  if (!client_operation_id) return refuse(400, 'Falta client_operation_id')
  // The sender's id is part of the key, so two people can use the same client_operation_id without
  // getting each other's answer.
  const key = `${sender.id}:${client_operation_id}`
  // Looked up before the other fields are checked: a repeated id gets the first answer, even if
  // the amount or destination now differs. Refused transfers aren't stored, so their id can be
  // tried again.
  const done = world.transfers.get(key)
  if (done) return done

  const amount = cents(Number(request.amount))
  // Written as a negation so that NaN, which fails both comparisons, is refused as well.
  if (!(amount >= 1 && amount <= 10_000)) return refuse(400, 'Monto inválido')
  const { store, user } = findWallet(world, to_wallet_id)
  if (!store && !user) return refuse(404, 'La billetera de destino no existe')
  if (user === sender) return refuse(400, 'No puedes enviarte fuegos a ti mismo')

  // Sending 100 to a person costs 5 more, so 105 leaves the sender's wallet. Sending 20 to a store
  // costs just 20.
  const fee = store ? 0 : cents(amount * TRANSFER_FEE)
  const recipient = store?.name ?? fullNameOf(user!)
  const from = fullNameOf(sender)
  // The sender is charged before anybody is credited, so an error here leaves the recipient and
  // the stored answers untouched.
  move(world, sender, 'fires', -cents(amount + fee), 'transfer_out', `Para ${recipient}`)
  if (store) {
    const description = `De ${from}`
    moveStoreFires(accountOf(world, store.id), amount, 'transfer_in', { description })
    const news = {
      title: `${store.name} recibió ${formatFires(amount)}`,
      content: `Los envió ${from}. Ya están en la billetera de la tienda.`,
      message_type: 'fuegos recibidos',
      metadata: { url: paths.storeWallet(store.slug) },
    }
    tellOwners(backend, store, news, [sender])
  } else {
    move(world, user!, 'fires', amount, 'transfer_in', `De ${from}`)
    deliver(backend, user!.id, {
      title: `Recibiste ${formatFires(amount)}`,
      content: `Te los envió ${from}. Ya están en tu billetera.`,
      category: 'system',
      message_type: 'fuegos recibidos',
      metadata: { url: paths.wallet({ tab: 'fires' }) },
    })
  }
  world.treasury.collect('transfer', 'transfer', fee, [sender.id])

  const answer: Transfer = { success: true, amount, fee }
  // Nothing in this function awaits, so a repeated request can't slip in between the lookup of the
  // key and this line.
  world.transfers.set(key, answer)
  return answer
}

/** Balances, rates, history and transfers. */
export const economy: Family = {
  state: economyState,
  routes(router, backend) {
    const { world } = backend
    router.get('/economy/balance', (req, res) => {
      const user = backend.userOf(req)
      // Has to come before the balances are read, as it may credit a purchase to this user.
      settleDuePayments(backend, user)
      const { coins_balance, fires_balance } = user
      res.json({ coins_balance, fires_balance } satisfies WalletBalance)
    })
    router.get('/economy/fiat-context', (_req, res) => {
      captureDueRates(world)
      noteRatesTold(world)
      const { bs, fires } = snapshotOf(world.fiat)
      // The rates come after the spread, so they replace any field of that name, with bs renamed
      // to ves.
      res.json({ ...world.fiat, rates: { ves: bs, fires } } satisfies FiatContext)
    })
    router.get('/economy/bcv-daily', (req, res) => {
      captureDueRates(world)
      res.json({ rows: bcvHistoryOf(world, toNumber(req.query.limit, 30)) })
    })
    router.get('/profile/:id/transactions', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tu propio historial')
      settleDuePayments(backend, user)
      const { currency, limit = 25, offset = 0 } = req.query
      const all = world.movements.filter(
        (movement) => movement.user_id === user.id && movement.currency === currency,
      )
      // The query brings text, and without Number an offset of '50' plus a limit of '25' would
      // join into '5025' instead of ending at 75. The total counts the movements in this currency,
      // not just those on the page.
      res.json({
        transactions: all.slice(Number(offset), Number(offset) + Number(limit)),
        total: all.length,
      } satisfies TransactionPage)
    })
    router.get('/economy/wallet-lookup/:destination', (req, res) => {
      backend.userOf(req)
      const { store, user } = findWallet(world, req.params.destination)
      // An unknown destination isn't refused here: the answer has a null store_name, and the
      // undefined owner_name drops out of the JSON.
      const answer: WalletLookup = {
        is_store_wallet: Boolean(store),
        store_name: store?.name ?? null,
        owner_name: user && fullNameOf(user),
      }
      res.json(answer)
    })
    router.post('/economy/transfer', (req, res) => {
      res.json(transfer(backend, backend.userOf(req), req.body))
    })
  },
}
