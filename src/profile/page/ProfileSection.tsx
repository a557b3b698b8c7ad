import { type ReactNode, type Ref, useId } from 'react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'

export interface ProfileSectionProps {
  icon?: ReactNode
  title: string
  /** A count, or a word. */
  badge?: ReactNode
  onSeeAll?: () => void
  className?: string
  ref?: Ref<HTMLElement>
  children: ReactNode
}

/** A section with the head that all have: icon, name, count, "Ver todo". */
export function ProfileSection({
  icon,
  title,
  badge,
  onSeeAll,
  className,
  ref,
  children,
}: ProfileSectionProps) {
  const id = useId()
  return (
    <section
      ref={ref}
      aria-labelledby={id}
      className={cx('flex min-w-0 scroll-mt-20 flex-col gap-2.5', className)}
    >
      <div className="flex min-h-9 flex-wrap items-center gap-x-2.5 [&>svg]:size-5 [&>svg]:shrink-0 [&>svg]:text-soft">
        {icon}
        <h2 id={id} className="text-section">
          {title}
        </h2>
        {badge !== undefined && <Badge>{badge}</Badge>}
        {onSeeAll && (
          <Button look="plain" size="small" className="-mr-4 ml-auto text-body!" onClick={onSeeAll}>
            Ver todo
          </Button>
        )}
      </div>
      {children}
    </section>
  )
}

/** A sentence in place of rows: while they load, or if there are none. */
export const Sentence = ({ children }: { children: ReactNode }) => (
  <p className="-mt-2 text-note text-soft max-sm:tracking-tight">{children}</p>
)
