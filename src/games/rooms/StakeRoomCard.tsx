/*
 * Draws one room of a lobby as a single large button with its code, host, visibility, state and
 * stake. The action at the bottom is a span that merely looks like a button, because a press
 * anywhere on the card calls `onPress`. The `corner` control lies beside that button in the markup
 * and over it on screen, so pressing it doesn't also open the room.
 */
import { Globe, Lock } from 'lucide-react'
import type { ReactNode } from 'react'
import { Badge, type Tone } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { CardButton } from '@/ui/Card'
import { cx } from '@/ui/cx'
import type { RoomRequest } from './StakeDialog'
import { formatStake } from './wager'

/**
 * An estimate for the `cardPx` of a `RoomList`. The card takes its real height from its content,
 * so a change to its layout may call for a new number.
 */
export const STAKE_CARD_PX = 130

/** A room in which everybody stakes the same. The whole card is one button. */
export function StakeRoomCard({
  room: { code, host_username, mode, bet_amount, visibility },
  state: [stateName, tone],
  detail,
  action = 'Unirse',
  disabled,
  onPress,
  corner,
}: {
  room: RoomRequest & { code: string; host_username: string }
  state: readonly [name: string, tone: Tone]
  /** For example "1/2 jugadores". */
  detail: string
  action?: string
  /**
   * Stops the press on the card, but not the control in `corner`.
   */
  disabled?: boolean
  onPress: () => void
  /** A control over the card's corner, which doesn't open the room. */
  corner?: ReactNode
}) {
  return (
    <div className="relative grid">
      <CardButton className="grid gap-3" disabled={disabled} onClick={onPress}>
        <span className={cx('flex items-start justify-between gap-2', Boolean(corner) && 'pr-10')}>
          <span className="grid min-w-0">
            <span className="flex items-center gap-2 text-section">
              Sala {code}
              {visibility === 'public' ? (
                <Globe role="img" aria-label="Pública" className="size-4 text-good" />
              ) : (
                <Lock role="img" aria-label="Privada" className="size-4 text-faint" />
              )}
            </span>
            <span className="truncate text-note text-soft">Host: {host_username}</span>
          </span>
          <Badge tone={tone}>{stateName}</Badge>
        </span>
        <span className="flex items-center gap-3">
          <span className="text-title whitespace-nowrap">{formatStake(bet_amount, mode)}</span>
          <span className="grow text-note text-soft">{detail}</span>
          <span className={buttonClass({ size: 'small', look: 'quiet' })}>{action}</span>
        </span>
      </CardButton>
      {corner && <div className="absolute top-2 right-2">{corner}</div>}
    </div>
  )
}
