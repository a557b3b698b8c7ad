import type {
  ExperiencePurchase,
  FirstRedeemProgress,
  PayoutData,
  RedeemRequest,
  WithdrawalOrder,
} from '@/wallet/payoutQueries'
import type { Family } from '../server/backend.ts'
import { cents, move } from '../server/money.ts'
import { PEOPLE } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'

/** A withdrawal with the order that asked for it. */
export interface StoredRedeem extends RedeemRequest {
  user_id: string
  order: WithdrawalOrder
}

export interface PayoutsState {
  /** Saved payout data by user id. */
  payoutData: Map<string, PayoutData>
  redeems: StoredRedeem[]
}

declare module '../server/world.ts' {
  interface World extends PayoutsState {}
}

const MARIAS_DATA = {
  payout_cedula: 'V18452310',
  payout_phone: '+584145550100',
  payout_bank_code: '0134',
  payout_bank_name: 'Banesco',
}

const earlierRedeem = (daysAgo: number, fires: number, status: string, notes: string) => ({
  user_id: PEOPLE.maria.id,
  fires_amount: fires,
  created_at: new Date(Date.now() - daysAgo * 86_400_000).toISOString(),
  status,
  processor_notes: notes,
  order: {
    cedula: MARIAS_DATA.payout_cedula,
    telefono: MARIAS_DATA.payout_phone,
    bank_code: MARIAS_DATA.payout_bank_code,
    bank_name: MARIAS_DATA.payout_bank_name,
    fires_amount: fires,
    wallet_address: '',
    network: 'TRON' as const,
    payout_method: 'bs' as const,
  },
})

export const payoutsState = (): PayoutsState => ({
  payoutData: new Map([[PEOPLE.maria.id, MARIAS_DATA]]),
  redeems: [
    earlierRedeem(9, 200, 'approved', 'Pago móvil enviado, ref. 004512'),
    earlierRedeem(23, 150, 'rejected', 'La cédula no coincide con el titular de la cuenta'),
  ],
})

const MIN_FIRES = 100
const FEE_RATE = 0.05
/** Whoever bought this many Fires needs no goals. */
const UNLOCKING_FIRES = 3000

/** What a newcomer must have done before the first withdrawal. */
function firstRedeemProgress(world: World, user: StoredUser): Required<FirstRedeemProgress> {
  const hasUnlocked =
    world.movements
      .filter(({ user_id, type }) => user_id === user.id && type === 'fire_purchase')
      .reduce((sum, { amount }) => sum + Math.abs(Number(amount)), 0) >= UNLOCKING_FIRES
  const goal = (key: string, title: string, current: number, target: number) => ({
    key,
    title,
    current,
    target,
    completed: hasUnlocked || current >= target,
  })
  const metas = [
    goal('games', 'Juega 10 partidas', user.total_games_played ?? 0, 10),
    goal('experience', 'Llega a 150 puntos de experiencia', user.experience ?? 0, 150),
  ]
  return {
    is_first_redeem: !world.redeems.some(({ user_id }) => user_id === user.id),
    all_metas_completed: metas.every(({ completed }) => completed),
    metas,
  }
}

export const payouts: Family = {
  state: payoutsState,
  routes(router, backend) {
    const { world } = backend

    router.get('/profile/:id/payout-data', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tus propios datos')
      res.json(world.payoutData.get(user.id) ?? {})
    })

    router.get('/market/first-redeem-progress', (req, res) => {
      res.json(firstRedeemProgress(world, backend.userOf(req)))
    })
    router.get('/market/my-redeems', (req, res) => {
      const user = backend.userOf(req)
      res.json(
        world.redeems
          .filter(({ user_id }) => user_id === user.id)
          .map(({ user_id, order, ...request }): RedeemRequest => ({
            ...request,
            payout_method: order.payout_method,
            bank_code: order.bank_code,
            phone: order.telefono,
            wallet_address: order.wallet_address,
          })),
      )
    })
    router.post('/market/redeem-100-fire', (req, res) => {
      const user = backend.userOf(req)
      const order = { ...req.body, fires_amount: Number(req.body.fires_amount) } as WithdrawalOrder
      const amount = order.fires_amount
      const permit = `${user.id}:withdrawal_request`
      if (!world.verifiedCodes.has(permit)) {
        return refuse(403, 'Verifica tu identidad para retirar', { requiresOtp: true })
      }
      if (!Number.isInteger(amount) || amount < MIN_FIRES) {
        return refuse(400, `El retiro mínimo es de ${MIN_FIRES} fuegos`)
      }
      const isPayable =
        order.cedula &&
        order.telefono &&
        (order.payout_method === 'bs' ? order.bank_code : order.wallet_address)
      if (!isPayable) return refuse(400, 'Faltan los datos para pagarte')
      const progress = firstRedeemProgress(world, user)
      if (progress.is_first_redeem && !progress.all_metas_completed) {
        return refuse(400, 'Completa las metas para habilitar tu primer retiro', { progress })
      }
      const fee = cents(amount * FEE_RATE)
      if (user.fires_balance < amount + fee) {
        return refuse(400, 'No tienes suficientes fuegos para el retiro y su comisión')
      }
      const movement = move(world, user, 'fires', -amount, 'market_redeem', 'Retiro de Fuegos')
      move(world, user, 'fires', -fee, 'commission', 'Comisión del retiro')
      world.books.collect('withdrawal', 'withdrawal', fee, [user.id])
      world.verifiedCodes.delete(permit)
      world.redeems.unshift({
        user_id: user.id,
        fires_amount: amount,
        created_at: movement.created_at,
        status: 'pending',
        order,
      })
      res.json({ success: true })
    })

    router.post('/experience/buy', (req, res) => {
      const user = backend.userOf(req)
      const points = Number(req.body.amount)
      if (!Number.isInteger(points) || points < 1) return refuse(400, 'Cantidad inválida')
      const coins = 50 * points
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
