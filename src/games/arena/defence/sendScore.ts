import { moneyMoved } from '@/core/money/balance'
import { logFailure } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { sendDefenderScore } from './calls'
import { defenderQueries } from './queries'

const PRIZE =
  '¡FELICIDADES! Fuiste el primer jugador en superar la oleada 10.\n¡Has ganado 1000 Fuegos que ya fueron depositados en tu billetera!'

/** A score that doesn't get through is let go: the next game has one too. */
export async function sendScore(waves: number): Promise<void> {
  try {
    const { wonPrize } = await sendDefenderScore(waves)
    readAgain([defenderQueries.ranking.queryKey, defenderQueries.score.queryKey])
    if (!wonPrize) return
    void moneyMoved()
    window.alert(PRIZE)
  } catch (failure) {
    logFailure('Error sending score:', failure)
  }
}
