import type { ReactNode } from 'react'

/** Stands in place of an empty list: a sentence, and what one can do about it. */
export function EmptyState({
  icon,
  title,
  children,
  action,
}: {
  icon?: ReactNode
  title: ReactNode
  children?: ReactNode
  action?: ReactNode
}) {
  return (
    <div className="grid justify-items-center gap-2 px-6 py-10 text-center">
      {icon && <span className="text-faint [&>svg]:size-9">{icon}</span>}
      <div className="font-semibold">{title}</div>
      {children && <div className="max-w-sm text-soft">{children}</div>}
      {action && <div className="mt-2">{action}</div>}
    </div>
  )
}
