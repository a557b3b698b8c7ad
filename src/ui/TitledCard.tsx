import { ChevronDown } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Card } from './Card'
import { cx } from './cx'

/** A card of a tab: its title, one thing beside it if needed, and its content. */
export function TitledCard({
  title,
  note,
  beside,
  unfold,
  children,
}: {
  title: string
  note?: ReactNode
  beside?: ReactNode
  /** For content that is rarely needed: a phone first shows only a button of this name. */
  unfold?: string
  children: ReactNode
}) {
  const [isUnfolded, setIsUnfolded] = useState(false)
  // Folded content is only hidden, so that typed text stays.
  const folded = unfold && !isUnfolded && 'max-sm:hidden'
  return (
    <Card role="group" aria-label={title} className="@container flex min-w-0 flex-col gap-4">
      <div className="grid gap-1">
        <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-2">
          {unfold ? (
            <div className="relative flex items-center gap-3 max-sm:min-h-11 max-sm:w-full">
              <h3 className="flex-1 text-section">{title}</h3>
              <button
                type="button"
                aria-expanded={isUnfolded}
                aria-label={unfold}
                className="after:absolute after:inset-0 sm:hidden"
                onClick={() => setIsUnfolded(!isUnfolded)}
              >
                <ChevronDown
                  className={cx(
                    'size-5 text-faint transition-transform duration-150',
                    isUnfolded && 'rotate-180',
                  )}
                />
              </button>
            </div>
          ) : (
            <h3 className="text-section">{title}</h3>
          )}
          <div className={cx('contents', folded)}>{beside}</div>
        </div>
        {note && <p className={cx('text-note wrap-anywhere text-soft', folded)}>{note}</p>}
      </div>
      <div className={cx('contents', folded)}>{children}</div>
    </Card>
  )
}

/** Stands in a card whose rows are loading, or don't exist. */
export const QuietLine = ({ children }: { children: ReactNode }) => (
  <p className="py-3 text-soft">{children}</p>
)
