import { cx } from './cx'

/** Keeps the place of something that is still loading; size it with `className`. */
export function Skeleton({ className }: { className?: string }) {
  return <div aria-hidden className={cx('animate-pulse rounded-field bg-raised', className)} />
}

/** The place of a list that is still loading. */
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
