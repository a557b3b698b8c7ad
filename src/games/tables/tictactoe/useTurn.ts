import { useState } from 'react'
import { isOutcomeUnknown } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useReconnection } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { useTurnCall } from '@/games/rooms/useTurnCall'
import { toast } from '@/ui/overlays/toast'
import { CELLS, markAt } from './grid'
import { ticTacToeQueries } from './queries'
import type { Cell, Mark, TicTacToeMoveResult, TicTacToeRoom } from './records'

interface Move {
  cell: Cell
  turnId: string
  /** How many times the move was sent before. */
  repeats: number
  line: AbortController
}

/**
 * Sends a move. A repetition may be refused because the first try has arrived, so the board
 * decides.
 */
async function sendMove(code: string, seat: Mark | null, { cell, repeats, line }: Move) {
  const { signal } = line
  const goesOn: TicTacToeMoveResult = { gameOver: false }
  return orFoundInPlace(
    http.post<TicTacToeMoveResult>(apiPath`/api/tictactoe/room/${code}/move`, cell, { signal }),
    async () => markAt((await readNow(ticTacToeQueries.room(code))).board, cell) === seat && goesOn,
    (error) => !signal.aborted && (repeats > 0 || isOutcomeUnknown(error)),
  ).catch((error: unknown) => (signal.aborted ? goesOn : Promise.reject(error)))
}

function announceEnd(
  { reason, winner, winnerId, isDraw }: TicTacToeMoveResult,
  userId: WireId | undefined,
) {
  if (reason === 'timeout') toast.error('¡Tiempo agotado!')
  else if (winner && sameId(winnerId, userId)) toast.success('¡Ganaste!')
  else if (winner) toast.error('Has perdido')
  else if (isDraw) toast('¡Empate!')
}

/** The cell that the rival played last. The room tells only how the board is now. */
function useRivalsCell({ board }: TicTacToeRoom, seat: Mark | null): Cell | null {
  const [last, setLast] = useState<{ board: typeof board; cell: Cell | null }>({
    board,
    cell: null,
  })
  if (last.board !== board) {
    const isTheirs = (cell: Cell) => ![null, seat].includes(markAt(board, cell))
    const isNew = (cell: Cell) => isTheirs(cell) && !markAt(last.board, cell)
    const held = last.cell && isTheirs(last.cell) ? last.cell : null
    setLast({ board, cell: CELLS.find(isNew) ?? held })
  }
  return last.cell
}

/** The viewer's part in the game: the seat, whether it is their turn, and the move. */
export function useTurn(room: TicTacToeRoom) {
  const { code, status, board, current_turn, rematch_count } = room
  const userId = useAuth().user?.id
  const seat: Mark | null = sameId(room.player_x_id, userId)
    ? 'X'
    : sameId(room.player_o_id, userId)
      ? 'O'
      : null
  const isMine = status === 'playing' && current_turn === seat
  useTurnCall(isMine)
  const rivalsCell = useRivalsCell(room, seat)
  const marks = CELLS.filter((cell) => markAt(board, cell)).length
  /** Differs for each turn of each game. */
  const id = [status, rematch_count, current_turn, marks].join()
  const [pressed, setPressed] = useState<Move | null>(null)
  if (pressed && pressed.turnId !== id) setPressed(null)

  const move = useWrite({
    send: (sent: Move) => sendMove(code, seat, sent),
    // The answer to a move may still be on its way when the next turn has begun.
    rowOf: ({ turnId, repeats }) => `${turnId}:${repeats}`,
    refreshes: [ticTacToeQueries.room(code).queryKey],
    failure: 'Error al hacer movimiento',
    onSuccess: (result) => result.gameOver && announceEnd(result, userId),
    onFailure: () => setPressed(null),
  })
  const press = (cell: Cell, repeats: number) => {
    const sent = { cell, repeats, turnId: id, line: new AbortController() }
    setPressed(sent)
    void move.run(sent)
  }
  // Sends the move again: on a dead connection it neither arrives nor fails, and locks the board.
  useReconnection(() => {
    if (!pressed) return
    pressed.line.abort()
    press(pressed.cell, pressed.repeats + 1)
  })

  return {
    id,
    seat,
    isMine,
    rivalsCell,
    /** The pressed cell, until the room shows the move. */
    pressed: pressed?.cell,
    play(cell: Cell) {
      if (isMine && !pressed && !markAt(board, cell)) press(cell, 0)
    },
  }
}

export type Turn = ReturnType<typeof useTurn>
