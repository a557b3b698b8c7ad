import { Check } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'

/** One choice among a few side by side. The chosen one can be pressed again. */
export function Chip({
  isChosen,
  isDone = false,
  icon,
  className,
  children,
  ...props
}: ComponentProps<'button'> & {
  isChosen: boolean
  /** The choice asks for something more, which has been given. */
  isDone?: boolean
  /** For a chip that opens something. */
  icon?: ReactNode
}) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      {...props}
      className={cx(
        'inline-flex min-h-11 items-center gap-2 rounded-full border px-4 py-2 text-left font-semibold',
        'transition-colors duration-150 disabled:opacity-50',
        isDone
          ? 'border-good bg-good/10'
          : isChosen
            ? 'border-accent bg-accent/15'
            : 'border-line bg-raised text-soft not-disabled:hover:border-faint not-disabled:hover:text-ink',
        className,
      )}
    >
      <span
        className={cx(
          'empty:hidden [&>svg]:size-4',
          isDone ? 'text-good' : isChosen && 'text-accent',
        )}
      >
        {icon && !isDone ? icon : (isDone || isChosen) && <Check strokeWidth={3} />}
      </span>
      {children}
    </button>
  )
}
