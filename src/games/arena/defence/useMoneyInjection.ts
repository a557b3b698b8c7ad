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

/** In Coins, for as much of the game's own money. */
export const MONEY_PRICE = 100

/** Paid for, until a running game takes it: the answer may come when its player has lost and is leaving. */
const paidMoney = () => privateDraft('game-money', asNumber)
export function takePaidMoney(game: DefenderEngine): void {
  const paid = game.gameOver ? null : paidMoney().read()
  if (!paid) return
  paidMoney().write(null)
  // Where somebody else has signed in meanwhile it stays, and would come again with each frame.
  if (!paidMoney().read()) game.money += paid
}

const paymentsIn = ({ transactions }: TransactionPage) =>
  (transactions ?? []).filter(({ amount }) => Math.abs(toNumber(amount)) === MONEY_PRICE)

export function useMoneyInjection() {
  const { coins } = useBalance()
  const { run, isRunning } = useGameWrite({
    name: 'money',
    send: () => buyGameMoney(MONEY_PRICE),
    // The balance alone can't tell: Coins are spent elsewhere, too.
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
