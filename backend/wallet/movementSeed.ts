/*
 * Builds starting wallet histories in both currencies for the given users. It works backwards: the
 * stored balance is taken as given, and the movements are made to lead up to it. The Fires lines
 * for requests and commissions come from the same seeds as those records, so the wallet and the
 * records agree. The lines must be in order, newest first, before the running balance is worked
 * out, as each balance_after depends on the newer lines.
 */
import type { FiatContext } from '@/core/money/fiat'
import { cents, type Coin, fiatSnapshot, type Movement, sumOf } from '../server/money.ts'
import { PEOPLE } from '../server/people.ts'
import type { StoredUser } from '../server/world.ts'
import { movementsOfCommissions } from './promoterSeed.ts'
import { type HistoryLine, movementsOfRequests } from './requestSeed.ts'

/** María's last weeks, newest first. Purchases, withdrawals and commissions are seeded elsewhere. */
const MARIA: Record<Coin, HistoryLine[]> = {
  fires: [
    [2, 'transfer_in', 250, 'De Carlos Rivas (@carlos)'],
    [9, 'transfer_out', -84, 'Para Panadería La Espiga'],
    [21, 'game_win', 60, 'Bingo, sala 482913'],
    [22, 'bingo_card_purchase', -20, '2 cartones, sala 482913'],
    [54, 'transfer_out', -36.75, 'Para Panadería La Espiga'],
    [70, 'tictactoe_win', 19, 'Sala 190442'],
    [71, 'tictactoe_bet', -10, 'Sala 190442'],
    [78, 'raffle_number_purchase', -15, 'Rifa "Moto 0 km", número 0417'],
    [95, 'transfer_in', 120, 'De Valeria Soto (@valeria)'],
    [101, 'experience_purchase', -10, '10 puntos de experiencia'],
    [118, 'transfer_out', -63, 'Para Brisa Spa y Viajes'],
    [143, 'transfer_out', -21, 'Para Sofía Luna (@sofia)'],
    [190, 'game_bet', -25, 'Ruleta, sala 771203'],
    [220, 'transfer_out', -52.5, 'Para Panadería La Espiga'],
    [239, 'game_reward', 15, 'Torneo semanal de bingo'],
    [310, 'transfer_out', -31.5, 'Para Carlos Rivas (@carlos)'],
    [334, 'admin_grant', 20, 'Gracias por tu opinión'],
    [359, 'transfer_out', -105, 'Para Rosa Mata (@rosa)'],
    [407, 'transfer_out', -26.25, 'Para Panadería La Espiga'],
    [699, 'welcome_bonus', 25, 'Bienvenida a TarvoQOR'],
    [700, 'opening_balance', 78.5],
  ],
  coins: [
    [5, 'game_reward', 150, 'Torre de defensa, nivel 4'],
    [26, 'game_win', 400, 'Caída, sala 552018'],
    [27, 'game_bet', -200, 'Caída, sala 552018'],
    [101, 'experience_purchase', -500, '10 puntos de experiencia'],
    [200, 'game_reward', 1150, 'Misión "La ruta del café"'],
    [430, 'welcome_bonus', 1500, 'Bienvenida a TarvoQOR'],
  ],
}

/** The movements that lead to each wallet's balance. */
export function seedMovements(users: readonly StoredUser[], fiat: FiatContext): Movement[] {
  const now = Date.now()
  return users.flatMap((user) =>
    (['fires', 'coins'] as const).flatMap((currency) => {
      let balance = user[`${currency}_balance`]
      const known =
        currency === 'fires'
          ? [...movementsOfRequests(user.id), ...movementsOfCommissions(user.id)]
          : []
      // What the known lines don't explain becomes the welcome bonus, so that the history starts
      // from zero. With a balance of 100 and known lines of +30 and -10, it is 80. In coins
      // nothing is known, so it is the whole balance.
      const welcome = cents(balance - sumOf(known, ([, , amount]) => amount))
      const others: HistoryLine[] =
        user.id === PEOPLE.maria.id
          ? MARIA[currency]
          : [[430, 'welcome_bonus', welcome, 'Bienvenida a TarvoQOR']]
      // The sort is stable, so lines of the same hour, such as a withdrawal and its fee, keep the
      // order in which their seed lists them.
      const lines = [...known, ...others].toSorted(([one], [other]) => one - other)
      return lines.map(([hoursAgo, type, amount, description], index) => {
        const movement: Movement = {
          id: `${user.username}-${currency}-${index}`,
          user_id: user.id,
          currency,
          type,
          amount,
          description,
          created_at: new Date(now - hoursAgo * 3_600_000).toISOString(),
          balance_after: balance,
          ...(currency === 'fires' && fiatSnapshot({ fiat }, amount, type)),
        }
        // The movement above has taken the balance after it; the next, older one needs the balance
        // before it. From 100, the amounts +30, -10 and 80 give a balance_after of 100, 70 and 80,
        // and end at 0.
        balance = cents(balance - amount)
        return movement
      })
    }),
  )
}
