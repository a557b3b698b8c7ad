/*
 * Shows the two players side by side, X on the left and O on the right, and defines the notice
 * that covers them while the opponent is disconnected. Both seats get the same room, and each
 * reads its half of the record by its mark. The status decides what stands out: readiness before
 * the start, the turn during play.
 */
import { Bot, UserRound } from 'lucide-react'
import { useTimeLeft } from '@/core/dates/countdown'
import { Avatar } from '@/ui/Avatar'
import { cx } from '@/ui/cx'
import { MarkSign } from './MarkSign'
import type { Mark, TicTacToeRoom } from './records'

/**
 * `own` is the viewer's mark. With null, neither seat gets the "(Tú)" line.
 */
export function Seats({ room, own }: { room: TicTacToeRoom; own: Mark | null }) {
  return (
    <div className="grid grid-cols-[1fr_auto_1fr] items-center gap-2">
      <Seat mark="X" {...{ room, own }} />
      <span className="text-note font-bold text-soft">VS</span>
      <Seat mark="O" {...{ room, own }} />
    </div>
  )
}

function Seat({ room, mark, own }: { room: TicTacToeRoom; mark: Mark; own: Mark | null }) {
  const isHost = mark === 'X'
  // The bot can only have the O seat, so the host keeps their own name and icon in a game against
  // it.
  const isBexo = !isHost && room.opponent_type === 'jov_ai'
  // Null while the seat is empty, which brings the waiting text and the generic icon.
  const name = isBexo ? 'Bexo IA' : isHost ? room.player_x_username : room.player_o_username
  const isReady = isHost ? room.player_x_ready : room.player_o_ready
  // `current_turn` holds a mark in every status, so without the first check a seat would glow
  // before the start or after the end.
  const isToMove = room.status === 'playing' && room.current_turn === mark
  // A ready host gets the text but no glow. This needs the status `ready` and `isToMove` needs
  // `playing`, so the two can't be true together.
  const isReadyGuest = room.status === 'ready' && !isHost && isReady
  return (
    <div
      className={cx(
        'flex h-full min-h-16 min-w-0 items-center gap-2.5 rounded-card border border-white/15 bg-white/5 px-2.5 py-1.5',
        (isToMove || isReadyGuest) && 'shadow-[0_0_1.25rem_-0.25rem] ring-2',
        isReadyGuest ? 'text-good' : isHost ? 'text-special' : 'text-accent',
      )}
    >
      <span className="relative shrink-0">
        <Avatar name={name ?? ''} fallback={isBexo ? <Bot /> : name ? undefined : <UserRound />} />
        <MarkSign
          mark={mark}
          className="absolute -right-1.5 -bottom-1 size-5 rounded-full bg-veil"
        />
      </span>
      <div className="min-w-0 grow text-note leading-tight text-soft">
        <p className={cx('truncate font-bold', name && 'text-body text-ink')}>
          {name ?? 'Esperando...'}
        </p>
        {own === mark && <p>(Tú)</p>}
        {room.status === 'ready' && (
          <p className={cx(isReady && 'text-good')}>
            {!isReady ? 'No listo' : isHost ? '✓ Listo' : '✓ Listo para jugar'}
          </p>
        )}
      </div>
      {isToMove && <span className="size-2.5 shrink-0 animate-pulse rounded-full bg-current" />}
    </div>
  )
}

/** Covers the seats, so that the board doesn't move under the finger. */
export const AbsenceNotice = ({ until }: { until: number }) => (
  <div className="absolute -inset-x-0.5 -inset-y-1.5 grid content-center rounded-card border border-coin bg-panel px-3 text-center text-note leading-tight">
    <p className="font-bold text-coin">Oponente desconectado</p>
    <p>Esperando reconexión... Tiempo restante: {Math.ceil(useTimeLeft(until) / 1000)}s</p>
    <p className="text-soft">Si no se reconecta, la sala será gestionada automáticamente</p>
  </div>
)
