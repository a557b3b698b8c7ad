/*
 * Shows a closing notice with a link to the lobby, either with a fixed text for a final status or
 * with the caller's own message. `hasEnded` accepts just the statuses that are keys of `ENDS`, so
 * a new final status belongs in both.
 */
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { buttonClass } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import type { BingoRoom } from '../bingoRecords'

const ENDS = {
  finished: ['Esta partida ya terminó', 'Los premios están en el historial de la billetera.'],
  cancelled: ['Esta sala se cerró', 'Todos los cartones fueron reembolsados.'],
}

export const hasEnded = (status: BingoRoom['status']) =>
  status === 'finished' || status === 'cancelled'

/** Replaces a room that has ended, and says why. */
export function RoomEnd({ why }: { why: keyof typeof ENDS | { message: string } }) {
  // A message makes a list of one, so `note` is undefined and the title stands alone.
  const [title, note] = typeof why === 'string' ? ENDS[why] : [why.message]
  return (
    <div role="alert" className="py-12">
      <EmptyState
        title={<h1 className="text-section">{title}</h1>}
        action={
          <Link to={paths.bingo} className={buttonClass()}>
            Volver al Lobby
          </Link>
        }
      >
        {note}
      </EmptyState>
    </div>
  )
}
