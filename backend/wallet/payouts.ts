/*
 * Handles withdrawals of Fires from request to refund, and sells experience points. A request
 * passes its checks, is charged with its fee, and joins the shared redeems list as pending. If it
 * is rejected, giveBack reverses the charge. While withdrawals are pending, a change of password
 * can bring the user a message about them, which noteDecided ends once none is left. The goals for
 * a first withdrawal are computed by one function, both for showing them and for enforcing them.
 */
import { formatFires } from '@/core/format'
import { digitsOf } from '@/core/typedNumbers'
import type {
  ExperiencePurchase,
  FirstRedeemProgress,
  PayoutData,
  RedeemRequest,
  WithdrawalOrder,
} from '@/wallet/payoutQueries'
import { WITHDRAW_MIN_FIRES } from '@/wallet/withdrawalTerms'
import type { Backend, Family } from '../server/backend.ts'
import { cents, fiatSnapshot, move } from '../server/money.ts'
import { PEOPLE, type PersonName } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { AN_HOUR, deliver, noteSettled } from '../shell/inbox.ts'
import { accountOf, moveStoreFires } from '../store/storeMoney.ts'
import { ratesState } from './rates.ts'
import { feeOf, GIVEN_BACK, ownRedeems, payeeOf, type StoredRedeem } from './requests.ts'
import { SAVED_PAYOUTS, seededRedeems } from './requestSeed.ts'

export interface PayoutsState {
  /** Users' saved bank accounts and wallets, by user id. */
  payoutData: Map<string, PayoutData>
  /**
   * Newest first: the seed is in that order and new requests go to the front. Withdrawals by
   * stores are kept here too, marked by their store field.
   */
  redeems: StoredRedeem[]
}

/**
 * Merges this state into the World type, so that other modules can use world.redeems and
 * world.payoutData without a cast.
 */
declare module '../server/world.ts' {
  interface World extends PayoutsState {}
}

/**
 * A function, so that each call builds a new map and list. The rates come from a fresh ratesState,
 * so the seeded withdrawals are valued at the starting rates.
 */
export const payoutsState = (): PayoutsState => ({
  payoutData: new Map(
    Object.entries(SAVED_PAYOUTS).map(([who, saved]) => [
      PEOPLE[who as PersonName].id,
      // Copied, so that changes don't outlast a reset.
      { ...saved },
    ]),
  ),
  redeems: seededRedeems(ratesState().fiat),
})

/** Somebody who has bought this many Fires needs no other goals. */
const UNLOCKING_FIRES = 3000

/** The goals that a new user must reach before the first withdrawal. */
function firstRedeemProgress(world: World, user: StoredUser): Required<FirstRedeemProgress> {
  // Adds up the sizes of the user's purchases, whatever their sign: 1000 and 2000 Fires reach the
  // threshold together.
  const hasUnlocked =
    world.movements
      .filter(({ user_id, type }) => user_id === user.id && type === 'fire_purchase')
      .reduce((sum, { amount }) => sum + Math.abs(Number(amount)), 0) >= UNLOCKING_FIRES
  // Reaching the purchase threshold completes a goal but leaves its count as it is: somebody with
  // 4 of 10 games still sees 4, marked as completed.
  const goal = (key: string, title: string, current: number, target: number) => ({
    key,
    title,
    current,
    target,
    completed: hasUnlocked || current >= target,
  })
  // Drivers need no games for their first withdrawal, even if they have lost the role since.
  const hasDriven = world.rides.some(
    ({ driver_user_id, status }) => driver_user_id === user.id && status === 'completed',
  )
  // An empty list means that nothing is left to reach, as every() below is true for it.
  const metas =
    hasDriven || user.roles.includes('transportista')
      ? []
      : [
          goal('games', 'Juega 10 partidas', user.total_games_played ?? 0, 10),
          goal('experience', 'Llega a 150 puntos de experiencia', user.experience ?? 0, 150),
        ]
  return {
    is_first_redeem: ownRedeems(world, user.id).length === 0,
    all_metas_completed: metas.every(({ completed }) => completed),
    metas,
  }
}

/** Undoes a rejected withdrawal: gives back its Fires, which were burned, and its fee. */
export function giveBack(world: World, { user_id, order, store }: StoredRedeem): void {
  // Read from the stored order, which holds the amount without the fee.
  const fires = order.fires_amount
  // A store gets back the bare amount on its own account. This branch returns before the fee and
  // the user's wallet are touched.
  if (store) {
    moveStoreFires(accountOf(world, store.id), fires, 'external_withdrawal', {
      description: 'Devolución de un retiro rechazado',
    })
    return world.treasury.burn(-fires)
  }
  // The fee isn't stored with the request but worked out again from the amount. It equals what was
  // charged only while feeOf gives the same result as on the day of the request.
  const fee = feeOf(fires)
  const owner = userIn(world, user_id)!
  // The request made two movements, one for the amount and one for the fee; the refund is a single
  // one for their sum. The calls to the treasury below then reverse the two parts separately.
  move(world, owner, 'fires', cents(fires + fee), 'transfer_in', GIVEN_BACK)
  world.treasury.burn(-fires)
  world.treasury.giveBack('withdrawal', 'withdrawal', fee, user_id)
}

const waitingOf = ({ redeems }: World, userId: string) =>
  redeems.filter(({ user_id, status }) => user_id === userId && status === 'pending')

/**
 * The key that ties the message to its end: deliver and noteSettled must be given the same one.
 */
const WAITING = 'withdrawals'

/** Shows a user their open withdrawals after a change of password: a thief may have made them. */
export function tellOfWaitingWithdrawals(backend: Backend, { id }: StoredUser): void {
  const waiting = waitingOf(backend.world, id)
  // Without pending withdrawals there is nothing to warn about, so no message is sent.
  if (waiting.length === 0) return
  const lines = waiting.map(
    (redeem) => `• ${formatFires(redeem.fires_amount)} a ${payeeOf(redeem)}`,
  )
  deliver(backend, id, {
    category: 'system',
    message_type: 'retiro',
    title: 'Cambiaste tu contraseña: mira a dónde van tus retiros',
    content: [...lines, 'Si no pediste alguno, escribe enseguida a soporte.'],
    // No url: the wallet doesn't show who is paid, so a press opens this message itself.
    replaces: WAITING,
    sayFor: AN_HOUR,
  })
}

/** Ends that message once all withdrawals are decided. */
export function noteDecided(backend: Backend, { user_id }: StoredRedeem): void {
  // Call this after the request's status has changed. While it is still pending it counts as
  // waiting, and the message would stay.
  if (waitingOf(backend.world, user_id).length === 0) noteSettled(backend, WAITING, user_id)
}

/** The bank account that a user has saved, if the order names the same bank and holder. */
function savedAccount(
  { payoutData }: World,
  userId: string,
  { bank_code, cedula }: WithdrawalOrder,
): string | null {
  const saved = payoutData.get(userId)
  const isMeant =
    saved?.payout_bank_code === bank_code &&
    digitsOf(saved.payout_cedula ?? '') === digitsOf(cedula)
  // A match isn't enough: if the saved data has no account number, as with maria's in the seed,
  // the result is still null.
  return (isMeant && saved.payout_bank_account) || null
}

export const payouts: Family = {
  state: payoutsState,
  routes(router, backend) {
    const { world } = backend

    router.get('/profile/:id/payout-data', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tus propios datos')
      // Somebody who has saved nothing gets an empty object rather than an error.
      res.json(world.payoutData.get(user.id) ?? {})
    })

    router.get('/market/first-redeem-progress', (req, res) => {
      res.json(firstRedeemProgress(world, backend.userOf(req)))
    })
    // Picks the fields one by one, so the ID number in the order and the saved bank account stay
    // out of the answer.
    router.get('/market/my-redeems', (req, res) => {
      const user = backend.userOf(req)
      res.json(
        ownRedeems(world, user.id).map(
          ({ fires_amount, created_at, status, processor_notes, order }): RedeemRequest => ({
            fires_amount,
            created_at,
            status,
            processor_notes,
            payout_method: order.payout_method,
            bank_code: order.bank_code,
            phone: order.telefono,
            wallet_address: order.wallet_address,
          }),
        ),
      )
    })
    router.post('/market/redeem-100-fire', (req, res) => {
      const user = backend.userOf(req)
      // The amount may arrive as text, so it is converted once here, and the stored order keeps
      // the number. The cast checks nothing; the conditions below do.
      const order = { ...req.body, fires_amount: Number(req.body.fires_amount) } as WithdrawalOrder
      const amount = order.fires_amount
      // The permit holds for one user and one action, and must be spelled exactly as it was when
      // added to verifiedCodes.
      const permit = `${user.id}:withdrawal_request`
      if (!world.verifiedCodes.has(permit)) {
        return refuse(403, 'Verifica tu identidad para retirar', { requiresOtp: true })
      }
      // This also stops a missing or unreadable amount, which Number turns into NaN: '250.5' and
      // 'abc' both fail isInteger.
      if (!Number.isInteger(amount) || amount < WITHDRAW_MIN_FIRES) {
        return refuse(400, `El retiro mínimo es de ${WITHDRAW_MIN_FIRES} fuegos`)
      }
      // An ID number and a phone are required for each method. Payment in bolívares also needs a
      // bank, the other methods a wallet address.
      const isPayable =
        order.cedula &&
        order.telefono &&
        (order.payout_method === 'bs' ? order.bank_code : order.wallet_address)
      if (!isPayable) return refuse(400, 'Faltan los datos para pagarte')
      const progress = firstRedeemProgress(world, user)
      // The goals matter only for the first withdrawal; later ones pass even with goals still
      // open.
      if (progress.is_first_redeem && !progress.all_metas_completed) {
        return refuse(400, 'Completa las metas para habilitar tu primer retiro', { progress })
      }
      // The fee comes on top of the amount, so the balance must cover both.
      const fee = feeOf(amount)
      if (user.fires_balance < amount + fee) {
        return refuse(400, 'No tienes suficientes fuegos para el retiro y su comisión')
      }
      // From here on the state changes and nothing is rolled back, so each refusal has to come
      // before this line.
      const movement = move(world, user, 'fires', -amount, 'market_redeem', 'Retiro de Fuegos')
      move(world, user, 'fires', -fee, 'commission', 'Comisión del retiro')
      world.treasury.collect('withdrawal', 'withdrawal', fee, [user.id])
      // The permit is used up only by a request that succeeds. After a refusal the user can
      // correct the data without a new code.
      world.verifiedCodes.delete(permit)
      // Takes its id and time from the movement of the amount, which links the request to its line
      // in the wallet.
      world.redeems.unshift({
        id: movement.id,
        user_id: user.id,
        fires_amount: amount,
        worth: fiatSnapshot(world, amount, 'market_redeem'),
        created_at: movement.created_at,
        status: 'pending',
        order,
        bank_account: savedAccount(world, user.id, order),
      })
      res.json({ success: true })
    })

    router.post('/experience/buy', (req, res) => {
      const user = backend.userOf(req)
      const points = Number(req.body.amount)
      if (!Number.isInteger(points) || points < 1) return refuse(400, 'Cantidad inválida')
      // A point costs 50 coins and 1 Fire: 10 points take 500 coins and 10 Fires.
      const coins = 50 * points
      // Both balances are checked before either is charged; otherwise a lack of Fires would be
      // noticed after the coins were gone.
      if (user.coins_balance < coins) return refuse(400, 'Monedas insuficientes')
      if (user.fires_balance < points) return refuse(400, 'Fuegos insuficientes')
      const what = `${points} ${points === 1 ? 'punto' : 'puntos'} de experiencia`
      move(world, user, 'coins', -coins, 'experience_purchase', what)
      move(world, user, 'fires', -points, 'experience_purchase', what)
      user.experience = (user.experience ?? 0) + points
      const answer: ExperiencePurchase = {
        newExperience: user.experience,
        newCoinsBalance: user.coins_balance,
        newFiresBalance: user.fires_balance,
      }
      res.json(answer)
    })
  },
}
