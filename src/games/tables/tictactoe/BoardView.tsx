/*
 * Draws the nine cells from the room's record and passes presses on to the turn. A pressed cell
 * shows the player's own mark faintly until the record holds it, so the board answers before the
 * server does. The record wins over the press wherever both have a mark.
 */
import { cx } from '@/ui/cx'
import { CELLS, isOnLine, markAt } from './grid'
import { MarkSign } from './MarkSign'
import type { TicTacToeRoom } from './records'
import type { Turn } from './useTurn'

/** The board, as the largest square that fits into the free part of the room. */
export function BoardView({ room, turn }: { room: TicTacToeRoom; turn: Turn }) {
  const { board, winning_line, status } = room
  // A finished game counts as in use, so the final board stays bright. Before the start it is
  // dimmed and may shrink further.
  const isInUse = status === 'playing' || status === 'finished'
  // The inner box lies over the outer one, so the board can't stretch the space it's measured by.
  // The square takes the shorter side: a free part of 300 by 400 px gives a board of 300 px.
  return (
    <div
      className={cx(
        'relative grow sideways:col-start-2 sideways:row-span-full sideways:h-[calc(100dvh-1rem)]',
        isInUse ? 'min-h-36' : 'min-h-24',
      )}
    >
      <div className="@container-size absolute inset-0 grid place-items-center">
        <div
          role="group"
          aria-label="Tablero"
          className={cx(
            'grid size-[min(100cqw,100cqh)] grid-cols-3 grid-rows-3 gap-[2.5%] rounded-[8%] border border-white/20 bg-veil/45 p-[min(3.5cqw,3.5cqh)]',
            !isInUse && 'opacity-50',
          )}
        >
          {CELLS.map((cell) => {
            const mark = markAt(board, cell)
            // While one press is pending no other cell is free. This sets the look and what is
            // announced; a click on a taken cell still reaches `turn.play`.
            const isFree = turn.isMine && !mark && !turn.pressed
            // The pending mark is only a stand-by for an empty cell, and is drawn smaller and
            // paler until `mark` is set.
            const shown = mark ?? (turn.pressed === cell ? turn.seat : null)
            return (
              <button
                key={`${cell.row}${cell.col}`}
                type="button"
                aria-label={`Fila ${cell.row + 1}, columna ${cell.col + 1}: ${mark ?? 'libre'}`}
                // Not `disabled`: that takes the keyboard's focus away with every turn.
                aria-disabled={!isFree}
                onClick={() => turn.play(cell)}
                className={cx(
                  'touch-manipulation rounded-[18%] inset-shadow-sm inset-shadow-veil/60 transition-transform duration-150',
                  mark ? 'bg-[#262a5e]' : 'bg-[#343a85]',
                  isFree ? 'hover:brightness-125 active:scale-95' : 'cursor-not-allowed!',
                  mark && winning_line && isOnLine(cell, winning_line) && 'ring-4 ring-good',
                )}
              >
                {shown && (
                  <MarkSign
                    mark={shown}
                    className={cx(
                      'size-full transition duration-200 ease-[cubic-bezier(0.3,1.8,0.6,1)] starting:scale-50',
                      !mark && 'scale-75 opacity-40',
                    )}
                  />
                )}
              </button>
            )
          })}
        </div>
      </div>
    </div>
  )
}
