import type { ReactNode } from 'react'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'

/** A number below its name. The icon is beside them on a wide card, above them on a narrow one. */
export function IconStat({
  icon,
  label,
  value,
  className,
}: {
  icon: ReactNode
  label: string
  value: ReactNode
  className?: string
}) {
  return (
    <Card role="group" aria-label={label} className={cx('@container max-sm:p-3', className)}>
      <div className="flex gap-x-3 gap-y-2 @max-[8rem]:flex-col @min-[8rem]:items-center">
        <span className="tint grid size-10 shrink-0 place-items-center rounded-field text-accent *:size-5">
          {icon}
        </span>
        <div>
          <div className="text-note font-medium whitespace-nowrap text-soft">{label}</div>
          <div className="text-title">{value}</div>
        </div>
      </div>
    </Card>
  )
}
