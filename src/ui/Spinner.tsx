/*
 * Draws a turning ring that is announced as a status, alone or centred at a larger size.
 */
import { cx } from './cx'

export function Spinner({ label = 'Cargando', className }: { label?: string; className?: string }) {
  // `:where` adds no specificity, so a size in `className`, such as `size-8` below, beats the
  // default.
  return (
    <span
      role="status"
      aria-label={label}
      className={cx(
        'inline-block animate-spin rounded-full border-2 border-current border-t-transparent [:where(&)]:size-5',
        className,
      )}
    />
  )
}

/** A spinner in the middle of a screen that is loading. */
export function PageSpinner({ isFullScreen = false }: { isFullScreen?: boolean }) {
  return (
    <div
      className={cx('grid place-items-center text-accent', isFullScreen ? 'h-dvh' : 'min-h-[40vh]')}
    >
      <Spinner className="size-8" />
    </div>
  )
}
