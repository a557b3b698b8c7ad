import { formatStake, type StakeCurrency } from '@/games/rooms/wager'
import wheel from './wheel.svg'

export const WheelIcon = ({ className }: { className: string }) => (
  <img src={wheel} alt="" draggable={false} className={className} />
)

export const BalanceChip = ({ currency, amount }: { currency: StakeCurrency; amount: unknown }) => (
  <p className="rounded-full border border-line bg-panel px-4 py-2 font-bold whitespace-nowrap">
    <span className="sr-only">Tu balance: </span>
    {amount === undefined ? '…' : formatStake(amount, currency)}
  </p>
)
