/*
 * Renders the top of a room's page: the row of exits, and the header with the stake and the pot or
 * prize. `RoomExits` chooses between two writes, closing the room or leaving it, and both end in
 * the same callback, which leads to the lobby. `RoomHead` only displays the record and places its
 * child beside the amounts.
 */
import { ArrowLeft } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { formatStake } from '@/games/rooms/wager'
import { cx } from '@/ui/cx'
import { leavingQuestion, useCloseRoom, useLeaveRoom } from './entrances'
import type { TicTacToeRoom } from './records'
import { useCancellation } from './useRoomEvents'

/** The two ways out: to the lobby with the seat kept, or for good. */
export function RoomExits({ room }: { room: TicTacToeRoom }) {
  const { code, status, player_o_id, host_id, is_participant } = room
  const { user } = useAuth()
  const leadOn = useLeadOn()
  // Stays true after the write has ended and `isBusy` is false again, so `useCancellation` is
  // still told that the viewer is the one who left.
  const [hasLeft, setHasLeft] = useState(false)
  const onDone = () => {
    setHasLeft(true)
    leadOn(paths.ticTacToe, { replace: true })
  }
  // Both writes are set up on every render, as hooks must be; the one that runs is chosen below.
  const closing = useCloseRoom('Sala cerrada y, si aplicaba, reembolsada.', onDone)
  const leaving = useLeaveRoom({
    done: 'Has abandonado la sala',
    failure: 'Error al abandonar la sala',
    onDone,
  })
  const isBusy = closing.isRunning || leaving.isRunning
  useCancellation(room, isBusy || hasLeft)

  // All three conditions must hold. Once a guest has the O seat, the host leaves like anyone else
  // instead of closing the room.
  const isAlone = status === 'waiting' && !player_o_id && sameId(host_id, user?.id)
  // Keeps the write, its question and its labels together, so that the button can't ask about one
  // exit and run the other.
  const [write, question, label, busyLabel] = isAlone
    ? [closing, '¿Cerrar esta sala? Se reembolsará la apuesta.', 'Cerrar sala', 'Cerrando...']
    : [
        leaving,
        leavingQuestion('¿Seguro que quieres abandonar esta sala?', room),
        'Abandonar sala',
        'Abandonando...',
      ]
  return (
    <div className="-mb-2 flex items-center justify-between font-semibold">
      <Link to={paths.ticTacToe} className="flex min-h-11 items-center gap-2">
        <ArrowLeft className="size-5" /> Volver al Lobby
      </Link>
      {(isAlone || is_participant) && (
        <button
          type="button"
          disabled={isBusy}
          onClick={() => window.confirm(question) && void write.run(code)}
          className="min-h-11 text-bad hover:underline disabled:opacity-50"
        >
          {isBusy ? busyLabel : label}
        </button>
      )}
    </div>
  )
}

/** What the players stake. Its child is the clock. */
export function RoomHead({ room, children }: { room: TicTacToeRoom; children: ReactNode }) {
  const { code, status, mode, bet_amount } = room
  // The stake of one player, which is why the `ready` line shows it twice.
  const stake = formatShortAmount(bet_amount)
  // The field's name is built from the status and the currency: a finished room in coins reads
  // `prize_coins`, and a running one in fires reads `pot_fires`. These fields are optional, so the
  // amount can be undefined.
  const amount = room[status === 'finished' ? (`prize_${mode}` as const) : (`pot_${mode}` as const)]
  return (
    <header className="flex items-center justify-between gap-2">
      <div className="min-w-0">
        <p className="text-note font-bold text-fire">
          {status === 'waiting'
            ? '(Esperando oponente)'
            : status === 'ready'
              ? `Host: ${stake} + Invitado: ${stake}`
              : 'PREMIO TOTAL'}
        </p>
        <p className="text-figure">{formatStake(amount, mode)}</p>
        <div className="flex flex-wrap items-baseline gap-x-1 text-note text-soft">
          <h1 className={cx('select-text', status === 'waiting' && 'text-section text-ink')}>
            Sala {code}
          </h1>
          <span>· Modo: {mode === 'coins' ? '💰 Coins' : '🔥 Fires'}</span>
          <span>· Apuesta: {stake}</span>
        </div>
      </div>
      {children}
    </header>
  )
}
