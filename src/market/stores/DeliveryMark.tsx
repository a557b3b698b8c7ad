/*
 * Renders a fixed delivery label that neither wraps nor shrinks beside other content.
 */
import { cx } from '@/ui/cx'

export const DeliveryMark = ({ className }: { className?: string }) => (
  <span
    className={cx('shrink-0 text-[0.6875rem] font-bold tracking-wide whitespace-nowrap', className)}
  >
    DELIVERY 🔥
  </span>
)
