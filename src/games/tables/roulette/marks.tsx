/*
 * Draws two small pieces of the roulette screens: the wheel's picture, which can't be dragged, and
 * a chip with the player's balance in the currency that it's given.
 */
import { useBalance } from '@/core/money/balance'
import { formatStake, type StakeCurrency } from '@/games/rooms/wager'
import wheel from './wheel.svg'

export const WheelIcon = ({ className }: { className: string }) => (
  <img src={wheel} alt="" draggable={false} className={className} />
)

export function BalanceChip({ currency }: { currency: StakeCurrency }) {
  const balance = useBalance()
  return (
    <p className="rounded-full border border-line bg-panel px-4 py-2 font-bold whitespace-nowrap">
      <span className="sr-only">Tu balance: </span>
      {formatStake(balance[currency], currency)}
    </p>
  )
}
