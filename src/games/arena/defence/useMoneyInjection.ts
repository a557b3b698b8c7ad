import { balanceQuery, useBalance } from '@/core/money/balance'
import { useAuth } from '@/core/session/session'
import { useGameWrite } from '../play/useGameWrite'
import { buyGameMoney } from './calls'
import { addMoney } from './useDefence'

/** In Coins, for as much of the game's own money. */
export const MONEY_PRICE = 100

export function useMoneyInjection() {
  const { coins } = useBalance()
  const { run, isRunning } = useGameWrite({
    send: () => buyGameMoney(MONEY_PRICE),
    state: balanceQuery(useAuth().user?.id),
    hasHappened: (before, now) => before.coins - now.coins >= MONEY_PRICE,
    failure: 'Hubo un error al procesar la inyección de fondos.',
    onSuccess: () => addMoney(MONEY_PRICE),
  })
  const buy = () => {
    if (coins >= MONEY_PRICE) return void run(undefined)
    window.alert(
      `No tienes suficientes TarvoQOR Coins. Necesitas ${MONEY_PRICE}, pero tienes ${coins}.`,
    )
  }
  return { buy, isRunning }
}
