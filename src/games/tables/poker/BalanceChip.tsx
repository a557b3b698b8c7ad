/*
 * Shows the user's balance in one currency, with a matching title and colour.
 */
import { useBalance } from '@/core/money/balance'
import { formatStake, type StakeCurrency } from '@/games/rooms/wager'
import { cx } from '@/ui/cx'

export function BalanceChip({ currency }: { currency: StakeCurrency }) {
  // Holds both currencies. The prop serves as the key, so 'fires' reads balance.fires.
  const balance = useBalance()
  return (
    <span
      title={currency === 'fires' ? 'Tus Fuegos' : 'Tus Monedas'}
      className={cx(
        'grid h-11 shrink-0 items-center rounded-full border border-line bg-raised px-3 font-bold',
        currency === 'fires' ? 'text-fire' : 'text-coin',
      )}
    >
      {formatStake(balance[currency], currency)}
    </span>
  )
}
