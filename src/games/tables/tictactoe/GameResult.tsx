/*
 * Tells the viewer how a finished game ended and lets the players ask for a rematch. The verdict
 * is worked out from the room's record on each render, separately for a draw, a spectator and a
 * player. Rematch requests live in the caller's hook, so closing the dialog loses none of them.
 * Whether the rival is still there decides if a rematch is offered at all.
 */
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { formatStake } from '@/games/rooms/wager'
import { Button, buttonClass } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { Mark, TicTacToeRoom } from './records'
import type { useRematch } from './useRematch'

/**
 * The order matters: a draw reads the same for everyone, and a spectator has to be sorted out
 * before the last test, which would tell anyone but the winner that they lost.
 */
function verdictOf(room: TicTacToeRoom, seat: Mark | null, userId: WireId | undefined) {
  const { winner_id, mode } = room
  // The mode picks the field: 'coins' reads `prize_coins`. It's made a number before it's halved
  // for a draw, where a prize of 20 gives 10 back to each player.
  const prize = toNumber(room[`prize_${mode}`])
  if (!winner_id) {
    const text = `Cada jugador recupera ${formatStake(prize / 2, mode)}`
    return { sign: '🤝', title: '¡Empate!', text }
  }
  if (!seat) {
    const winner = sameId(winner_id, room.player_x_id)
      ? room.player_x_username
      : room.player_o_username
    return { sign: '🏆', title: `Ganó ${winner}`, text: `Se llevó ${formatStake(prize, mode)}` }
  }
  return sameId(winner_id, userId)
    ? { sign: '🏆', title: '¡Victoria!', text: `Has ganado ${formatStake(prize, mode)}` }
    : { sign: '💔', title: 'Derrota', text: 'Has perdido esta partida' }
}

/** How a game ended, with the button for a rematch. It can be closed to see the board. */
export function GameResult({
  room,
  seat,
  rematch: { request, ask, byMe, byOpponent },
}: {
  room: TicTacToeRoom
  /** Null for a spectator. */
  seat: Mark | null
  rematch: ReturnType<typeof useRematch>
}) {
  // Open from the start, so the result shows by itself. Closing only hides it, and the button on
  // the page brings it back.
  const [isOpen, setIsOpen] = useState(true)
  const userId = useAuth().user?.id
  const { sign, title, text } = verdictOf(room, seat, userId)
  // Looks at the other side's flag: X watches `player_o_left`, O watches `player_x_left`. For a
  // spectator it stays falsy.
  const isRivalGone =
    room.is_participant &&
    (sameId(room.player_x_id, userId) ? room.player_o_left : room.player_x_left)
  const mayPlayOn = room.is_participant && !isRivalGone
  // True only while the rival waits for this player's answer. It ends when the player asks too, or
  // the rival leaves.
  const isAsked = mayPlayOn && byOpponent && !byMe
  // The note counts from one, so a `rematch_count` of 0 reads "Revancha #1". The rematch button
  // goes once both have asked. It's disabled after the player's own request, and while
  // `request.open` is set, so the same wish isn't sent twice.
  return (
    <>
      <Button isWide onClick={() => setIsOpen(true)}>
        {/* Names the rematch, as a player who is called to it comes to the board first. */}
        {isAsked ? 'Te piden la revancha' : 'Ver resultado'}
      </Button>
      <Dialog
        {...{ isOpen, title }}
        note={room.rematch_count !== undefined && `Revancha #${room.rematch_count + 1}`}
        onClose={() => setIsOpen(false)}
      >
        <div className="grid justify-items-center gap-1 pb-2 text-center">
          <span aria-hidden className="animate-grow text-[3.5rem] leading-tight">
            {sign}
          </span>
          <p className="text-title">{text}</p>
          {seat && <p className="text-soft">+1 XP ganado por participar</p>}
          <p role="status" className="min-h-6 font-semibold">
            {isRivalGone
              ? 'Tu rival ya salió de la sala'
              : isAsked && <span className="text-good">¡El oponente quiere la revancha!</span>}
          </p>
        </div>
        <OpenOutcome of={request}>{() => 'Tu solicitud de revancha.'}</OpenOutcome>
        <DialogActions>
          <Link to={paths.ticTacToe} className={buttonClass({ look: 'quiet' })}>
            Volver al Lobby
          </Link>
          {mayPlayOn && !(byMe && byOpponent) && (
            <Button
              isBusy={request.isRunning}
              disabled={byMe || request.open !== undefined}
              onClick={ask}
            >
              {byMe ? 'Esperando rival...' : request.isRunning ? 'Solicitando...' : 'Revancha'}
            </Button>
          )}
        </DialogActions>
      </Dialog>
    </>
  )
}
