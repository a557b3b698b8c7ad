import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { SIDEWAYS, useMediaQuery } from '@/ui/useMediaQuery'

/**
 * What one plays with. Upright, a phone keeps it in the dock, where nothing that floats can cover
 * it; with more width, or held sideways, it stands in the room.
 */
export function UnderThumb({ className, children }: { className?: string; children: ReactNode }) {
  const hasRoom = useMediaQuery(`(width >= 80rem), ${SIDEWAYS}`, { noSsr: true })
  if (hasRoom) return children
  return (
    <Docked at="sheet">
      <div
        className={cx(
          '-mt-1.5 border-t border-line bg-panel px-4 py-2 lg:pr-(--corner)',
          className,
        )}
      >
        {children}
      </div>
    </Docked>
  )
}
