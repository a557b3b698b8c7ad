import { cx } from '@/ui/cx'

/** A green dot for an active offer. The word beside it says the same. */
export const StateDot = ({ isActive }: { isActive: boolean }) => (
  <span aria-hidden className={cx('size-2 rounded-full', isActive ? 'bg-good' : 'bg-faint')} />
)
