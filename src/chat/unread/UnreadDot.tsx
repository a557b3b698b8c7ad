/*
 * Draws a small coloured dot whose Spanish text is for screen readers.
 */
import { cx } from '@/ui/cx'

export const UnreadDot = ({ className }: { className?: string }) => (
  <span className={cx('inline-block size-2 shrink-0 rounded-full bg-bad', className)}>
    <span className="sr-only">(mensajes nuevos)</span>
  </span>
)
