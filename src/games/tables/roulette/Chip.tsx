import { cx } from '@/ui/cx'
import { CHIPS } from '../rouletteRecords'

/** A pile has the colour of the highest chip that its amount reaches. */
export const Chip = ({ amount, className }: { amount: number; className: string }) => (
  <span
    data-chip={CHIPS.findLast((chip) => chip <= amount)}
    className={cx('roulette-chip', className)}
  >
    {amount}
  </span>
)
