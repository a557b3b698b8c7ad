import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

/** Fields that belong together, in a frame with a title. */
export function FieldFrame({
  title,
  action,
  className,
  children,
}: {
  title: ReactNode
  action?: ReactNode
  className?: string
  children: ReactNode
}) {
  return (
    <section
      className={cx('grid grid-cols-1 gap-2 rounded-card border border-line px-4 py-3', className)}
    >
      <div className="flex min-h-7 items-center justify-between gap-3">
        <h3 className="font-semibold">{title}</h3>
        {action}
      </div>
      {children}
    </section>
  )
}

/** A word that acts as a button, beside a label or under a list. Its touch area is larger than the word. */
export const WordButton = ({ onClick, children }: { onClick: () => void; children: ReactNode }) => (
  <button
    type="button"
    onClick={onClick}
    className="relative text-note font-semibold text-accent after:absolute after:-inset-3 hover:underline"
  >
    {children}
  </button>
)
