import type { ReactNode } from 'react'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { SIDEWAYS, useMediaQuery } from '@/ui/useMediaQuery'

/**
 * A game's controls. A phone held upright shows them in the dock, where no toast covers them; wider
 * screens and a phone held sideways show them in the room.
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
