/*
 * Lets the viewer pick numbers from a board whose states the caller has already worked out. Rows
 * far from the screen aren't rendered, so a row's numbers and its place for scrolling are computed
 * from its index. Focus stays on the listbox, while `cursor` marks the active number and
 * `aria-activedescendant` names its cell by id. Taps and keys meet in `press`, which passes on the
 * permitted numbers; the selection changes only when the caller hands in new `selectedNumbers`.
 */
import { type KeyboardEvent, type MouseEvent, type ReactNode, useId, useState } from 'react'
import { RowsInSight } from '@/core/screens/RowsInSight'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { BoardCounts } from './BoardCounts'
import { NumberCell } from './NumberCell'
import { isSomebodyElses, lookOf, type NumberStates } from './numberStates'

const ROW_PX = 48
const GAP_PX = 6
/** The keyboard's number stays clear of the bars above and below the page by this much. */
const CLEARANCE_PX = 160
const NONE: readonly number[] = []

/**
 * The columns decide the row count, the numbers in a row and the reach of the vertical keys, so
 * all of these change together at a breakpoint.
 */
function useColumns(): number {
  const isSmall = useMediaQuery('(min-width: 40rem)', { noSsr: true })
  const isMedium = useMediaQuery('(min-width: 48rem)', { noSsr: true })
  return isMedium ? 10 : isSmall ? 8 : 5
}

/** Scrolls to a row by its computed place: a row far from the screen isn't rendered yet. */
function revealRow(board: HTMLElement, row: number): void {
  const top = board.getBoundingClientRect().top + row * (ROW_PX + GAP_PX)
  const below = top + ROW_PX + CLEARANCE_PX - window.innerHeight
  // The inner maximum keeps the page still for a row that is already clear. The minimum scrolls up
  // for one that is too high: top 50 in a window of 800 gives min(-110, 0), and the row comes to
  // rest at 160.
  window.scrollBy(0, Math.min(top - CLEARANCE_PX, Math.max(0, below)))
}

interface BoardProps {
  states: NumberStates
  /** Held or bought by the viewer. */
  userNumbers?: readonly number[]
  selectedNumbers?: readonly number[]
  /** Called for free numbers and the viewer's own, never for those of others. */
  onNumberClick?: (idx: number) => void
  disabled?: boolean
  /** Stands beside the counts. */
  tool?: ReactNode
}

/** A raffle's board, of any size. The Tab key stops at it once; arrow keys move inside it. */
export function RaffleNumberGrid({
  states,
  userNumbers = NONE,
  selectedNumbers = NONE,
  onNumberClick,
  disabled = false,
  tool,
}: BoardProps) {
  const totalNumbers = states.total
  const id = useId()
  const columns = useColumns()
  const [cursor, setCursor] = useState(1)
  const mine = new Set(userNumbers)
  const lookAt = (idx: number) =>
    lookOf(states.taken.get(idx), mine.has(idx), selectedNumbers.includes(idx))

  const press = (idx: number) => {
    setCursor(idx)
    if (!disabled && !isSomebodyElses(lookAt(idx))) onNumberClick?.(idx)
  }
  const onClick = ({ target }: MouseEvent) => {
    const { idx } = (target as HTMLElement).dataset
    if (idx) press(Number(idx))
  }
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const steps: Partial<Record<string, number>> = {
      ArrowLeft: -1,
      ArrowRight: 1,
      ArrowUp: -columns,
      ArrowDown: columns,
      PageUp: -10 * columns,
      PageDown: 10 * columns,
      Home: -totalNumbers,
      End: totalNumbers,
      Enter: 0,
      ' ': 0,
    }
    const step = steps[event.key]
    // Alt combinations stay with the browser, such as Alt with an arrow for going back. With no
    // numbers, the limits below would put the cursor on 0.
    if (step === undefined || event.altKey || totalNumbers === 0) return
    // Otherwise arrows, space and page keys would scroll the page as well.
    event.preventDefault()
    const next = Math.min(totalNumbers, Math.max(1, cursor + step))
    // Numbers start at 1 and rows at 0: with 10 columns, 20 is in row 1, since floor(19 / 10) = 1.
    revealRow(event.currentTarget, Math.floor((next - 1) / columns))
    if (step === 0) press(next)
    else setCursor(next)
  }

  const renderRow = (row: number) => {
    const first = row * columns + 1
    // The last row may be short: 23 numbers in 10 columns make 3 rows, and row 2 holds min(10, 3)
    // = 3 numbers, 21 to 23.
    const count = Math.min(columns, totalNumbers - row * columns)
    const style = {
      height: ROW_PX,
      lineHeight: `${ROW_PX}px`,
      gap: GAP_PX,
      gridTemplateColumns: `repeat(${columns}, 1fr)`,
    }
    return (
      <div role="presentation" className="grid" style={style}>
        {Array.from({ length: count }, (_, column) => first + column).map((idx) => (
          <NumberCell
            key={idx}
            id={`${id}-${idx}`}
            idx={idx}
            total={totalNumbers}
            look={lookAt(idx)}
            isSelected={selectedNumbers.includes(idx)}
            hasCursor={idx === cursor}
            disabled={disabled}
          />
        ))}
      </div>
    )
  }

  return (
    <div className="grid grid-cols-1 gap-2">
      <BoardCounts
        states={states}
        mine={userNumbers.length}
        selected={selectedNumbers.length}
        tool={tool}
      />
      <div
        role="listbox"
        aria-label="Números de la rifa"
        aria-multiselectable
        aria-activedescendant={`${id}-${cursor}`}
        tabIndex={0}
        className="touch-manipulation outline-none select-none"
        onClick={onClick}
        onKeyDown={onKeyDown}
      >
        <RowsInSight
          count={Math.ceil(totalNumbers / columns)}
          rowPx={ROW_PX}
          gapPx={GAP_PX}
          rowKey={String}
          renderRow={renderRow}
        />
      </div>
    </div>
  )
}
