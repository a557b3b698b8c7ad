import { WifiOff } from 'lucide-react'
import { type ReactNode, useLayoutEffect } from 'react'
import { useSocket } from '@/core/net/socket'
import { cx } from '@/ui/cx'

/**
 * A room's stage: dark in both themes, and a column at least as high as the screen. Let the play
 * area `grow`, and it takes what the rest leaves.
 */
export function GameRoom({
  light,
  bar,
  className,
  children,
}: {
  /** The colour that the room is lit with. */
  light: string
  /** The last row, under the thumb. */
  bar?: ReactNode
  className?: string
  children: ReactNode
}) {
  const { isLost } = useSocket()
  useLayoutEffect(() => {
    document.documentElement.toggleAttribute('data-night', true)
    return () => document.documentElement.removeAttribute('data-night')
  }, [])
  return (
    <div className="isolate -mt-2 -mb-2 flex min-h-[calc(100dvh-var(--bar-top)-var(--bar-bottom)-1rem)] flex-col">
      <div
        className="fixed inset-0 -z-10"
        style={{ background: `radial-gradient(120% 75% at 50% 50%, ${light}, transparent)` }}
      />
      <div className={cx('mx-auto flex w-full grow flex-col gap-3', className)}>
        {children}
        {bar && <div className="mt-auto flex min-h-14 items-center gap-3">{bar}</div>}
      </div>
      {isLost && (
        <p
          role="status"
          className="pointer-events-none fixed top-[calc(var(--bar-top)+0.5rem)] left-1/2 z-10 flex -translate-x-1/2 items-center gap-2 rounded-full border border-coin bg-panel px-4 py-2 text-note font-semibold whitespace-nowrap"
        >
          <WifiOff className="size-4 text-coin" /> Reconectando...
        </p>
      )}
    </div>
  )
}
