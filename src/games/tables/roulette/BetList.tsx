/*
 * Lists the bets in the order given, each with its type, its numbers in brackets if it has some,
 * and its amount. Without bets a short line stands in place of the list.
 */
import { formatShortAmount } from '@/core/format'
import type { RouletteBet } from '../rouletteRecords'

export function BetList({ bets }: { bets: RouletteBet[] }) {
  if (bets.length === 0) return <p className="py-3 text-center text-soft">Sin apuestas</p>
  return (
    <ol aria-label="Mis apuestas" className="divide-y divide-line">
      {bets.map(({ bet_type, bet_numbers, bet_amount }, place) => (
        <li key={place} className="flex justify-between gap-3 py-1.5">
          <span className="first-letter:uppercase">
            {bet_type}
            {bet_numbers?.length > 0 && ` (${bet_numbers.join(',')})`}
          </span>
          <b>{formatShortAmount(bet_amount)}</b>
        </li>
      ))}
    </ol>
  )
}
