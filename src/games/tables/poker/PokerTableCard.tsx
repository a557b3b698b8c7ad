/*
 * Shows one table of the list as a single large button: name and code, three facts, then the host
 * and the table's status. A press anywhere on it passes the code to `onJoin`. The viewer's own
 * table is marked twice, with a ring and with a badge.
 */
import { ChevronRight } from 'lucide-react'
import { formatShortAmount } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { stakeSign } from '@/games/rooms/wager'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { CardButton } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { STRUCTURES } from './labels'
import type { PokerTableSummary } from './records'

export const TABLE_CARD_PX = 200

export function PokerTableCard({
  table,
  onJoin,
}: {
  table: PokerTableSummary
  onJoin: (code: string) => void
}) {
  const { code, currency_type, host_username } = table
  // Every other currency gets the label and colour of coins.
  const isFires = currency_type === 'fires'
  // The keys are the visible labels, and their order is the order of the three columns, so a
  // fourth fact needs another column in the grid. Missing counts give "0/-", and a betting
  // structure that isn't in `STRUCTURES` shows as "NL".
  const facts = {
    Ciegas: `${formatShortAmount(table.small_blind)}/${formatShortAmount(table.big_blind)}`,
    Tipo: STRUCTURES.find(({ value }) => value === table.betting_structure)?.short ?? 'NL',
    Jugadores: `${table.seats_occupied ?? 0}/${table.max_seats ?? '-'}`,
  }
  // The content is made of spans with grid classes, since HTML allows no block elements such as
  // div inside a button. `*:min-w-0` lets the rows become narrower than their text; without it a
  // long table name would widen the card and not be cut off.
  return (
    <CardButton
      className={cx('grid w-full gap-3 *:min-w-0', table.is_own && 'ring-2 ring-special')}
      onClick={() => onJoin(code)}
    >
      <span className="flex items-center justify-between gap-3">
        <span className="grid min-w-0">
          <span className="truncate text-section">{table.name}</span>
          <span className="text-note text-soft">Código: {code}</span>
        </span>
        <span
          role="img"
          aria-label={isFires ? 'Fuegos' : 'Monedas'}
          className={cx(
            'grid size-10 shrink-0 place-items-center rounded-full tint',
            isFires ? 'text-fire' : 'text-coin',
          )}
        >
          {stakeSign(currency_type)}
        </span>
      </span>
      <span className="grid grid-cols-3 gap-2 text-center">
        {Object.entries(facts).map(([label, value]) => (
          <span key={label} className="grid rounded-field bg-raised px-1 py-1.5">
            <span className="text-note text-soft">{label}</span>
            <span className="truncate font-bold">{value}</span>
          </span>
        ))}
      </span>
      <span className="flex items-center gap-2">
        <Avatar
          name={host_username}
          src={mediaUrl(table.host_avatar) || '/default-avatar.png'}
          className="size-7!"
        />
        <span className="grow truncate text-soft">{host_username}</span>
        {table.is_own && <Badge tone="special">Tu mesa</Badge>}
        {table.status === 'active' ? (
          <Badge tone="good">En juego</Badge>
        ) : (
          <Badge tone="warning">Esperando</Badge>
        )}
        <ChevronRight className="-mr-1 size-5 shrink-0 text-soft" />
      </span>
    </CardButton>
  )
}
