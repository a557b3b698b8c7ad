import { asNumber, or, record } from '@/core/kept'
import { moneyMoved } from '@/core/money/balance'
import { appQueryClient, readAgain } from '@/core/net/queryClient'
import { keptResults } from '../play/keptResults'
import { sendUntilHeard } from '../play/sendUntilHeard'
import { loadDefenderScore, sendDefenderScore } from './calls'
import { defenderQueries } from './queries'

const PRIZE =
  '¡FELICIDADES! Fuiste el primer jugador en superar la oleada 10.\n¡Has ganado 1000 Fuegos que ya fueron depositados en tu billetera!'

interface Score {
  waves: number
  /** How many games the player had lost before this one. */
  gamesBefore: number
}

/** A stored score without `gamesBefore` is always sent again: nothing tells whether it has arrived. */
export const keptScore = record<Score>({ waves: asNumber, gamesBefore: or(asNumber, Infinity) })
const scores = keptResults('revavuzu', keptScore, async ({ waves, gamesBefore }, isRepeated) => {
  const answer = await sendUntilHeard({
    send: () => sendDefenderScore(waves),
    isRepeated,
    // Both figures are compared: another game may have been counted meanwhile, but a new record is
    // never lost.
    async hasArrived() {
      const score = await loadDefenderScore()
      return score !== null && score.games_played > gamesBefore && score.waves_survived >= waves
    },
    failure: 'Error sending score:',
  })
  readAgain([defenderQueries.ranking.queryKey, defenderQueries.score.queryKey])
  // The lost answer may have been the one with the prize.
  if (!answer || answer.wonPrize) void moneyMoved()
  if (answer?.wonPrize) window.alert(PRIZE)
})

/** Sends a score until the back end has it, also during the next game and on the next visit. */
export async function sendScore(waves: number): Promise<void> {
  const gamesBefore = appQueryClient.getQueryData(defenderQueries.score.queryKey)?.games_played ?? 0
  // A refusal is only logged.
  await scores.send({ waves, gamesBefore }).catch(() => undefined)
}

export const sendLeftScores = scores.sendLeft
