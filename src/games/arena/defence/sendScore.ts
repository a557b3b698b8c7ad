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
  /** How many the player had when it ended. */
  gamesBefore: number
}

/** Without the games before it, nothing tells whether it has arrived: it is sent again. */
const keptScore = record<Score>({ waves: asNumber, gamesBefore: or(asNumber, Infinity) })
const scores = keptResults('revavuzu', keptScore, async ({ waves, gamesBefore }, isRepeated) => {
  const answer = await sendUntilHeard({
    send: () => sendDefenderScore(waves),
    isRepeated,
    // Another game may have been counted meanwhile, but a record is never taken for sent.
    async hasArrived() {
      const score = await loadDefenderScore()
      return score !== null && score.games_played > gamesBefore && score.waves_survived >= waves
    },
    failure: 'Error sending score:',
  })
  readAgain([defenderQueries.ranking.queryKey, defenderQueries.score.queryKey])
  // A lost answer may have told of the prize.
  if (!answer || answer.wonPrize) void moneyMoved()
  if (answer?.wonPrize) window.alert(PRIZE)
})

/** Goes on while the next game is played, and on the next visit, until the back end has it. */
export async function sendScore(waves: number): Promise<void> {
  const gamesBefore = appQueryClient.getQueryData(defenderQueries.score.queryKey)?.games_played ?? 0
  // A refusal was said in the console.
  await scores.send({ waves, gamesBefore }).catch(() => undefined)
}

export const sendLeftScores = scores.sendLeft
