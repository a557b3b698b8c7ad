import { type ReactNode, useLayoutEffect } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { cx } from '@/ui/cx'
import { LostSignal } from './LostSignal'
import { UnderThumb } from './UnderThumb'

const STAKE_IN_PLAY = 'Tu partida sigue sin ti, y puedes perder tu apuesta. ¿Salir?'

/**
 * A room's stage: dark in both themes, and a column that fills what frame and dock leave of the
 * screen. Let the play area `grow`, and it takes what the rest leaves.
 */
export function GameRoom({
  light,
  bar,
  headAt = 'left',
  hasStakeInPlay = false,
  className,
  children,
}: {
  /** The colour that the room is lit with. */
  light: string
  /** What one plays with, or reads before each move. */
  bar?: ReactNode
  /** Where its head stands on a phone held sideways: toasts lie on that, not on the table. */
  headAt?: 'left' | 'right'
  /** The player may lose it by a missed turn: one press on some news would lead away. */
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
