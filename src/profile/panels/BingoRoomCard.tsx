/*
 * Draws one bingo room for administrators, with its state, its figures and, while it is active, a
 * button to close it. The card holds no state: the parent tells it whether a closing runs and
 * whether one may start, and gets the press back through onClose. The status tests are exported,
 * so that the parent sorts rooms by the same rule that shows the button.
 */
import { Hourglass, X } from 'lucide-react'
import { formatMoment } from '@/core/format'
import { Badge, type Tone } from '@/ui/Badge'
import { IconButton } from '@/ui/IconButton'
import type { BingoAdminRoom } from '../records'

/**
 * A status outside this list and the next one counts as neither active nor ended.
 */
export const isActive = ({ status }: BingoAdminRoom) => ['waiting', 'in_progress'].includes(status)
export const hasEnded = ({ status }: BingoAdminRoom) => ['finished', 'cancelled'].includes(status)

const STATES = new Map<string, [string, Tone]>([
  ['waiting', ['Esperando', 'warning']],
  ['in_progress', ['En Juego', 'good']],
  ['finished', ['Finalizada', 'neutral']],
  ['cancelled', ['Cancelada', 'bad']],
])

export function BingoRoomCard({
  room,
  isClosing,
  mayClose,
  onClose,
}: {
  room: BingoAdminRoom
  /**
   * Only swaps the cross for an hourglass. Blocking the button is up to mayClose, so the parent
   * must turn that off while a closing runs.
   */
  isClosing: boolean
  mayClose: boolean
  onClose: () => void
}) {
  // A status without an entry is shown as it came, in the neutral tone.
  const [state, tone] = STATES.get(room.status) ?? [room.status, 'neutral']
  // Missing figures become 0 and a missing mode "-", so the rows stay in place. The labels are the
  // React keys and must differ.
  const facts = [
    ['👤 Host:', room.host_name],
    ['Modo:', `${room.mode ?? '-'} números`],
    ['Patrón:', room.winning_pattern],
    ['Precio:', `${room.card_price ?? 0} ${room.currency_type ?? ''}`],
    ['Jugadores:', `${room.player_count ?? 0} (${room.players_with_cards ?? 0} con cartones)`],
    ['Pozo:', `${room.prize_pool ?? 0} ${room.currency_type ?? ''}`],
  ]
  return (
    <li className="grid content-start gap-2 rounded-card border border-line bg-panel px-4 py-3">
      <div className="flex min-h-11 items-center gap-2.5">
        <h3 className="font-bold">Sala #{room.code}</h3>
        <Badge tone={tone}>{state}</Badge>
        {isActive(room) && (
          <IconButton
            label="Cerrar sala y reembolsar (Admin)"
            icon={isClosing ? <Hourglass /> : <X className="text-bad" />}
            disabled={!mayClose}
            className="ml-auto"
            onClick={onClose}
          />
        )}
      </div>
      <dl className="grid gap-1">
        {facts.map(([label, value]) => (
          <div key={label} className="flex justify-between gap-3">
            <dt className="text-soft">{label}</dt>
            <dd className="truncate">{value}</dd>
          </div>
        ))}
      </dl>
      <p className="border-t border-line pt-2 text-note text-faint">
        Creada: {formatMoment(room.created_at)}
        {room.finished_at && (
          <span className="block">Finalizada: {formatMoment(room.finished_at)}</span>
        )}
      </p>
    </li>
  )
}
