import { useRef, useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useReconnection, useSocket } from '@/core/net/socket'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { BingoCard } from '../BingoCard'
import { checkPatternComplete, hasPosition } from '../bingoPattern'
import type { BingoCardData, BingoGrid, BingoPosition, BingoRoom } from '../bingoRecords'
import { useIntents } from './useBingoRoom'

const INCOMPLETE = 'El patrón aún no está completo. Continúa marcando números.'

function rowsOf(grid: BingoCardData['grid']) {
  try {
    return typeof grid === 'string' ? (JSON.parse(grid) as BingoGrid) : grid
  } catch {
    return null
  }
}

/** One of the player's cards. A mark shows at once, and is removed only if the back end refuses it. */
export function PlayedCard({
  room: { code, mode, pattern_type: pattern },
  card,
  cardNumber,
  drawn,
}: {
  room: BingoRoom
  card: BingoCardData
  cardNumber: number
  drawn: number[]
}) {
  const send = useIntents(code)
  const { isLost } = useSocket()
  const [tapped, setTapped] = useState<BingoPosition[]>([])
  const unanswered = useRef(new Set<BingoPosition>())
  const isCalling = useRef(false)
  const accepted = card.marked_positions ?? []
  const shown = { grid: rowsOf(card.grid), marked_positions: [...accepted, ...tapped] }
  const isComplete = checkPatternComplete(shown, pattern, mode)

  const sendMark = (position: BingoPosition) => {
    unanswered.current.add(position)
    send('mark_number', { cardId: card.id, position }, (answer) => {
      unanswered.current.delete(position)
      if (answer?.marked !== true) setTapped((marks) => marks.filter((mark) => mark !== position))
    })
  }
  // Marks without an answer are sent again before the call: if one is missing, the winning card is
  // refused.
  const sendUnanswered = () => {
    for (const position of unanswered.current)
      if (!hasPosition(accepted, position)) sendMark(position)
    if (!isCalling.current) return
    send('call_bingo', { cardId: card.id, pattern }, (answer) => {
      isCalling.current = false
      if (answer?.success !== true) toast.error(getBackendErrorMessage(answer, INCOMPLETE))
    })
  }
  useReconnection(sendUnanswered)

  const mark = (position: BingoPosition) => {
    setTapped((marks) => [...marks, position])
    sendMark(position)
  }
  const call = () => {
    // A second call is refused, and the winner reads that refusal.
    if (isCalling.current) return
    isCalling.current = true
    if (!isLost) sendUnanswered()
  }

  return (
    <div
      className={cx(
        'rounded-card border bg-panel/70 pt-1.5 pb-2.5',
        // Cards out of sight aren't drawn: a phone shows two of ten.
        '[contain-intrinsic-block-size:auto_20rem] [content-visibility:auto]',
        // Nine columns need the whole width of a phone.
        mode === '90' ? 'px-0.5 max-sm:-mx-4 max-sm:rounded-none max-sm:border-x-0' : 'px-2.5',
        isComplete ? 'border-coin shadow-lg shadow-coin/20' : 'border-white/10',
      )}
    >
      <BingoCard
        card={shown}
        cardNumber={cardNumber}
        drawnNumbers={drawn}
        mode={mode}
        onMarkNumber={mark}
        onCallBingo={call}
        canCallBingo={isComplete}
      />
    </div>
  )
}
