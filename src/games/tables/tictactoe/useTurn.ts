import { useState } from 'react'
import { apiPath, http } from '@/core/http'
import { orFoundInPlace } from '@/core/orFoundInPlace'
import { useAuth } from '@/core/session'
import { readNow } from '@/core/useCheckedWrite'
import { useWrite } from '@/core/useWrite'
import { toast } from '@/ui/toast'
import { CELLS, markAt } from './grid'
import { ticTacToeQueries } from './queries'
import type { Cell, Mark, TicTacToeMoveResult, TicTacToeRoom } from './records'

function announceEnd({ reason, winner, winnerId, isDraw }: TicTacToeMoveResult, userId: unknown) {
  if (reason === 'timeout') toast.error('¡Tiempo agotado!')
  else if (winner && winnerId === userId) toast.success('¡Ganaste!')
  else if (winner) toast.error('Has perdido')
  else if (isDraw) toast('¡Empate!')
}

/** The viewer's part in the game: the seat, whether it may move, and the move. */
export function useTurn(room: TicTacToeRoom) {
  const { code, status, board, current_turn, rematch_count } = room
  const userId = useAuth().user?.id
  const query = ticTacToeQueries.room(code)
  const seat: Mark | null =
    room.player_x_id === userId ? 'X' : room.player_o_id === userId ? 'O' : null
  const isMine = status === 'playing' && current_turn === seat
  const marks = CELLS.filter((cell) => markAt(board, cell)).length
  /** Another for each turn of each game. */
  const id = [status, rematch_count, current_turn, marks].join()
  const [pressed, setPressed] = useState<{ cell: Cell; id: string } | null>(null)
  if (pressed && pressed.id !== id) setPressed(null)

  const move = useWrite({
    send: (cell: Cell) =>
      orFoundInPlace(
        http.post<TicTacToeMoveResult>(apiPath`/api/tictactoe/room/${code}/move`, cell),
        async () => markAt((await readNow(query)).board, cell) === seat && { gameOver: false },
      ),
    // The answer to one move may still be on its way when the next turn has begun.
    rowOf: () => id,
    refreshes: [query.queryKey],
    failure: 'Error al hacer movimiento',
    onSuccess: (result) => result.gameOver && announceEnd(result, userId),
    onFailure: () => setPressed(null),
  })

  return {
    id,
    seat,
    isMine,
    /** The cell that was pressed, until the room shows the move. */
    pressed: pressed?.cell,
    play(cell: Cell) {
      if (!isMine || pressed || markAt(board, cell)) return
      setPressed({ cell, id })
      void move.run(cell)
    },
  }
}

export type Turn = ReturnType<typeof useTurn>
