import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'

/** Rows that belong together, with thin lines between them. */
export function List({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <ul
      aria-label={label}
      className="divide-y divide-line overflow-hidden rounded-card border border-line bg-panel"
    >
      {children}
    </ul>
  )
}

export interface ListRowProps {
  /** An icon or a picture, in a quiet box. */
  icon?: ReactNode
  title: ReactNode
  note?: ReactNode
  /** On the right: an amount, a badge, a control. */
  end?: ReactNode
  endNote?: ReactNode
  /** Makes the whole row a button. */
  onPress?: () => void
  /** A control beside the row's own press. */
  action?: ReactNode
  isSelected?: boolean
}

export function ListRow({
  icon,
  title,
  note,
  end,
  endNote,
  onPress,
  action,
  isSelected = false,
}: ListRowProps) {
  const content = (
    <>
      {icon && (
        <span className="grid size-10 shrink-0 place-items-center overflow-hidden rounded-field bg-raised text-soft [&>svg]:size-5">
          {icon}
        </span>
      )}
      <span className="min-w-0 flex-1">
        <span className="block font-semibold wrap-anywhere">{title}</span>
        {note && <span className="block text-note wrap-anywhere text-soft">{note}</span>}
      </span>
      {(end || endNote) && (
        <span className="shrink-0 text-right">
          {end && <span className="block font-semibold">{end}</span>}
          {endNote && <span className="block text-note text-faint">{endNote}</span>}
        </span>
      )}
    </>
  )
  const look = cx(
    'flex min-h-16 w-full min-w-0 items-center gap-3 px-4 py-3 text-left',
    isSelected && 'bg-raised',
  )
  return (
    <li className="flex items-center">
      {onPress ? (
        <button
          type="button"
          onClick={onPress}
          aria-pressed={isSelected || undefined}
          className={cx(look, 'transition-colors duration-150 hover:bg-raised')}
        >
          {content}
        </button>
      ) : (
        <div className={look}>{content}</div>
      )}
      {action && <span className="shrink-0 pr-2">{action}</span>}
    </li>
  )
}
