import { cx } from '@/ui/cx'

/** Lit while an offer is active, beside the word for it. */
export const StateDot = ({ isActive }: { isActive: boolean }) => (
  <span aria-hidden className={cx('size-2 rounded-full', isActive ? 'bg-good' : 'bg-faint')} />
)
