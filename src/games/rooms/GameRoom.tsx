import { type ReactNode, useLayoutEffect } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { cx } from '@/ui/cx'
import { LostSignal } from './LostSignal'
import { UnderThumb } from './UnderThumb'

const STAKE_IN_PLAY = 'Tu partida sigue sin ti, y puedes perder tu apuesta. ¿Salir?'

/**
 * The page of a room, dark in both themes. It is a column as high as the free part of the screen:
 * the part of its content with `grow` takes what the rest leaves.
 */
export function GameRoom({
  light,
  bar,
  headAt = 'left',
  hasStakeInPlay = false,
  className,
  children,
}: {
  /** The colour of the light in the room's background. */
  light: string
  /** Controls, or facts that a player needs before each move. */
  bar?: ReactNode
  /** On which side a phone held sideways shows the room's head. Toasts cover that, not the table. */
  headAt?: 'left' | 'right'
  /** Whether a missed turn may cost the stake. Leaving the room then asks first. */
  hasStakeInPlay?: boolean
  className?: string
  children: ReactNode
}) {
  useLayoutEffect(() => {
    document.documentElement.setAttribute('data-night', headAt)
    return () => document.documentElement.removeAttribute('data-night')
  }, [headAt])
  return (
    <div data-game-room className="isolate -mt-2 -mb-2 flex grow flex-col">
      {hasStakeInPlay && <AskBeforeLeaving question={STAKE_IN_PLAY} />}
      <div
        className="fixed inset-0 -z-10"
        style={{ background: `radial-gradient(120% 75% at 50% 50%, ${light}, transparent)` }}
      />
      <div className={cx('mx-auto flex w-full grow flex-col gap-3', className)}>
        {children}
        {bar && (
          <UnderThumb>
            <div className="flex min-h-12 items-center gap-3">{bar}</div>
          </UnderThumb>
        )}
      </div>
      <LostSignal />
    </div>
  )
}
