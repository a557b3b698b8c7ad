import { cx } from './cx'

/** Holds the place of something that is loading; `className` sets its size. */
export function Skeleton({ className }: { className?: string }) {
  return <div aria-hidden className={cx('animate-pulse rounded-field bg-raised', className)} />
}

/** Holds the place of a list that is loading. */
export function ListSkeleton({ rows = 4 }: { rows?: number }) {
  return (
    <div
      role="status"
      aria-label="Cargando"
      className="divide-y divide-line rounded-card border border-line bg-panel"
    >
      {Array.from({ length: rows }, (_, index) => (
        <div key={index} className="flex h-16 items-center gap-3 px-4">
          <Skeleton className="size-10" />
          <Skeleton className="h-4 max-w-52 flex-1" />
        </div>
      ))}
    </div>
  )
}
