import { asNumber } from '@/core/kept'
import { useBalance } from '@/core/money/balance'
import { toNumber } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { walletQueries } from '@/wallet/queries'
import type { TransactionPage } from '@/wallet/records'
import { useGameWrite } from '../play/useGameWrite'
import { buyGameMoney } from './calls'
import type { DefenderEngine } from './DefenderEngine'

/** In Coins. The game's own money has the same number. */
export const MONEY_PRICE = 100

/**
 * The money that was paid for, until a running game takes it. The answer may come when the game is
 * lost.
 */
const paidMoney = () => privateDraft('kept:game-money', asNumber)
export function takePaidMoney(game: DefenderEngine): void {
  const paid = game.gameOver ? null : paidMoney().read()
  if (!paid) return
  paidMoney().write(null)
  // After a sign-out the stored money can't be removed, and would be added again in each frame.
  if (!paidMoney().read()) game.money += paid
}

const paymentsIn = ({ transactions }: TransactionPage) =>
  (transactions ?? []).filter(({ amount }) => Math.abs(toNumber(amount)) === MONEY_PRICE)

export function useMoneyInjection() {
  const { coins } = useBalance()
  const { run, isRunning } = useGameWrite({
    name: 'money',
    send: () => buyGameMoney(MONEY_PRICE),
    // The balance can't tell whether it was paid: Coins are also spent elsewhere.
    state: walletQueries.history(useAuth().user?.id, 'coins', 0),
    hasHappened: (before, now) =>
      paymentsIn(now).some(({ id }) => !paymentsIn(before).some((old) => sameId(old.id, id))),
    failure: 'Hubo un error al procesar la inyección de fondos.',
    onSuccess: () => paidMoney().write((paidMoney().read() ?? 0) + MONEY_PRICE),
  })
  const buy = () => {
    if (coins >= MONEY_PRICE) return void run(undefined)
    window.alert(
      `No tienes suficientes TarvoQOR Coins. Necesitas ${MONEY_PRICE} pero tienes ${coins}.`,
    )
  }
  return { buy, isRunning }
}
