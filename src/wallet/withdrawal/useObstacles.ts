/*
 * Collects the reasons, as texts for the user, that stand against a withdrawal of `total`. The
 * balance is compared first and the goals of the first withdrawal second; both can be reported
 * together, and an empty list means that neither was found.
 */
import { useQuery } from '@tanstack/react-query'
import { formatCount, formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { toCents, toNumber } from '@/core/numbers'
import { hasOpenGoals, payoutQueries } from '../payoutQueries'
import { WITHDRAW_MIN_FIRES } from '../withdrawalTerms'
import { mostWithdrawable } from './figures'

/** Why a withdrawal can't be made. Checked first, so that no code is sent for nothing. */
export function useObstacles(total: number, isOpen: boolean): string[] {
  const { fires } = useBalance()
  // `staleTime: 0` has the goals read again at an opening, even if a cached answer exists.
  const { data: progress } = useQuery({
    ...payoutQueries.firstRedeem,
    enabled: isOpen,
    staleTime: 0,
  })
  const obstacles: string[] = []
  const missingCents = toCents(total) - toCents(fires)
  if (missingCents > 0) {
    // With a balance of 104.99 the most is 99, below the minimum of 100, so no smaller amount is
    // suggested.
    const most = mostWithdrawable(fires)
    obstacles.push(
      [
        `Te faltan ${formatFires(missingCents / 100)} para este retiro y su comisión.`,
        ...(most >= WITHDRAW_MIN_FIRES
          ? [`Puedes retirar hasta ${formatCount(most)}\u00a0🔥.`]
          : []),
      ].join(' '),
    )
  }
  if (hasOpenGoals(progress)) {
    const goals = (progress?.metas ?? [])
      .filter(({ completed }) => !completed)
      .map(({ title, current, target }) => `${title} (${toNumber(current)}/${toNumber(target)}).`)
    obstacles.push(
      [
        'Completa las metas para habilitar tu primer retiro.',
        ...goals,
        'O compra 3.000\u00a0🔥 en total.',
      ].join(' '),
    )
  }
  return obstacles
}
