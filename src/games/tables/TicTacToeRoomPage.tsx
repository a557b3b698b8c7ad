/*
 * Shows one tic-tac-toe room through all its stages: before the game, during play and after the
 * result. The query supplies the room, and hooks for events, turns and rematches are all built on
 * it. The turn hook's values are spread over the page: whose move it is, the player's own seat and
 * the rival's last cell. The bar at the edge of the room carries the help button, the turn text
 * and, once the game is finished, the result.
 */
import { useQuery } from '@tanstack/react-query'
import { CircleHelp } from 'lucide-react'
import { Suspense, useEffect } from 'react'
import { useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { LateHelpDialog } from '@/core/screens/lateDialogs'
import { lazyPart } from '@/core/screens/lazyPart'
import { GameRoom } from '@/games/rooms/GameRoom'
import { RoomGate } from '@/games/rooms/RoomGate'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { Told } from '@/ui/Told'
import { BeforeTheGame } from './tictactoe/BeforeTheGame'
import { BoardView } from './tictactoe/BoardView'
import { ROOM_HELP } from './tictactoe/help'
import { ticTacToeQueries } from './tictactoe/queries'
import type { TicTacToeRoom } from './tictactoe/records'
import { RoomExits, RoomHead } from './tictactoe/RoomHead'
import { AbsenceNotice, Seats } from './tictactoe/Seats'
import { TurnClock } from './tictactoe/TurnClock'
import { useRematch } from './tictactoe/useRematch'
import { useRoomEvents } from './tictactoe/useRoomEvents'
import { useTurn } from './tictactoe/useTurn'

/** Loaded during the game, so that the result shows at once. */
const GameResult = lazyPart(() => import('./tictactoe/GameResult').then((m) => m.GameResult))

export function TicTacToeRoomPage() {
  const { code = '' } = useParams()
  const read = useQuery(ticTacToeQueries.room(code))
  // The key sits on the gate because the query is read out here. A new code remounts the gate with
  // the Room inside it, so turn, rematch and dialog state start afresh.
  return (
    <RoomGate key={code} read={read} lobbyPath={paths.ticTacToe}>
      {(room) => <Room room={room} />}
    </RoomGate>
  )
}

function Room({ room }: { room: TicTacToeRoom }) {
  const dialogs = useDialogPile<{ help: void }>()
  // Null means that there is no absence to report; any other value goes to the notice as its end
  // time.
  const { awayUntil } = useRoomEvents(room)
  // The seat is null for a user who isn't playing in the room. The clock is keyed by the turn's
  // id, so every new turn mounts a new clock instead of continuing the old one.
  const turn = useTurn(room)
  const rematch = useRematch(room)
  const isPlaying = room.status === 'playing'
  // Runs once on mount, whatever the room's status. If the game finishes before the chunk is
  // there, the Suspense in the bar shows nothing until it arrives.
  useEffect(() => GameResult.preload(), [])
  // The hidden text tells screen readers the rival's move, with cells counted from 1: for a player
  // on X, row 0 and column 2 are read as O in "fila 1, columna 3". It is left out when rivalsCell
  // is empty, as there is no move to tell. The result is keyed by rematch_count, so a rematch that
  // finishes gets a new result view and not the state of the earlier one.
  const bar = (
    <>
      <IconButton
        label="Cómo funciona esta sala"
        icon={<CircleHelp />}
        onClick={() => dialogs.open('help')}
      />
      {isPlaying && (
        <p role="status" className={cx('text-section', turn.isMine ? 'text-good' : 'text-soft')}>
          <Told>
            {turn.isMine && turn.rivalsCell && (
              <span className="sr-only">
                {turn.seat === 'X' ? 'O' : 'X'} en fila {turn.rivalsCell.row + 1}, columna{' '}
                {turn.rivalsCell.col + 1}.{' '}
              </span>
            )}
            {turn.isMine ? '¡Es tu turno!' : 'Turno del oponente'} ({room.current_turn})
          </Told>
        </p>
      )}
      <Suspense>
        {room.status === 'finished' && (
          <GameResult key={room.rematch_count} {...{ room, rematch }} seat={turn.seat} />
        )}
      </Suspense>
    </>
  )
  // A stake is in play when the game is running, the user holds a seat and the bet is above 0. A
  // spectator, with seat null, or a game with bet 0 gives false.
  return (
    <GameRoom
      light="#2a2763"
      bar={bar}
      hasStakeInPlay={isPlaying && turn.seat !== null && room.bet_amount > 0}
      className="max-w-lg sideways:grid sideways:max-w-none sideways:grid-cols-2 sideways:grid-rows-[repeat(4,auto)_1fr] sideways:gap-x-8"
    >
      <RoomExits room={room} />
      <RoomHead room={room}>
        {isPlaying && <TurnClock key={turn.id} {...{ room, turn }} />}
      </RoomHead>
      <div className="relative">
        <Seats room={room} own={turn.seat} />
        {awayUntil !== null && <AbsenceNotice until={awayUntil} />}
      </div>
      <BeforeTheGame room={room} seat={turn.seat} />
      <BoardView {...{ room, turn }} />
      <PiledDialog of={dialogs} name="help">
        {(control) => <LateHelpDialog {...control} help={ROOM_HELP} />}
      </PiledDialog>
    </GameRoom>
  )
}
