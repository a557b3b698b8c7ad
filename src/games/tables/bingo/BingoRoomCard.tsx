/*
 * Draws one room of the lobby as a large button with its terms, how full it is and its pot.
 * `stateOf` reduces the room to one of three states, which decides the badge, the hint at the
 * bottom and whether the card can be pressed. Playing in the room overrides that lock. Users with
 * a closing role also get `AdminClose` beside the button, for a room that is waiting or in
 * progress.
 */
import { ChevronRight } from 'lucide-react'
import { formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { CardButton } from '@/ui/Card'
import { cx } from '@/ui/cx'
import type { BingoRoom } from '../bingoRecords'
import { bingoSign, priceIn } from './texts'

/**
 * Loaded on demand, so users who may not close rooms don't need its code.
 */
const AdminClose = lazyPart(() => import('./AdminClose').then((m) => m.AdminClose))

export const ROOM_CARD_PX = 190

/**
 * `hindrance` is both the text at the bottom of the card and the lock: null means that a newcomer
 * may enter.
 */
const STATES = {
  playing: { label: 'En juego', tone: 'warning', hindrance: '⏳ Juego en progreso' },
  full: { label: 'Llena', tone: 'bad', hindrance: '🔒 Sala llena' },
  open: { label: 'Esperando', tone: 'good', hindrance: null },
} as const

/**
 * The status is tested before the count, so a room in progress with 5 of 5 players reads "En
 * juego" and not "Llena". For any other status the count decides: 5 of 5 is full, 4 of 5 is open.
 */
function stateOf({ status, player_count = 0, max_players }: BingoRoom) {
  if (status === 'in_progress') return STATES.playing
  return player_count >= max_players ? STATES.full : STATES.open
}

/**
 * Built from spans because it sits inside a button, where block elements such as `div` or `p`
 * aren't valid. The space after each text keeps name and value apart when the button's text is
 * read as one string.
 */
function Figure({
  name,
  className,
  children,
}: {
  name: string
  className?: string
  children: string
}) {
  return (
    <span className={cx('grid', className)}>
      <span className="text-note text-soft">{name} </span>
      <span className="font-bold first-letter:uppercase">{children} </span>
    </span>
  )
}

export function BingoRoomCard({
  room,
  isActive = false,
  onClick,
}: {
  room: BingoRoom
  /** The user plays in this room. */
  isActive?: boolean
  onClick: () => void
}) {
  const { hasRole } = useAuth()
  const { player_count = 0, max_players, status } = room
  const { label, tone, hindrance } = stateOf(room)
  // A player of this room can go back in even when it is full or already playing; the hindrance
  // locks out the others.
  const isOpen = isActive || hindrance === null
  // Needs one of the two roles and also one of the two statuses. It also reserves space at the
  // right of the heading, so that the badge doesn't lie under the closing button.
  const mayClose =
    (hasRole('admin') || hasRole('mavo')) && ['waiting', 'in_progress'].includes(status)
  // The wrapper is the anchor for the absolutely placed `AdminClose`, which must stay a sibling of
  // `CardButton`: buttons can't be nested, and inside it a click would also reach `onClick`, or do
  // nothing on a locked card. The bar's width is a percentage, so 3 of 12 players fill 25%.
  return (
    <div className="relative grid h-full">
      <CardButton
        disabled={!isOpen}
        onClick={onClick}
        className={cx(
          'grid content-start gap-3 disabled:cursor-not-allowed disabled:opacity-60',
          isActive && 'border-special ring-1 ring-special ring-inset',
        )}
      >
        <span className={cx('flex items-start justify-between gap-2', mayClose && 'pr-10')}>
          <span className="grid min-w-0">
            <span className="text-section">Sala #{room.code} </span>
            <span className="truncate text-note text-soft">Host: {room.host_name} </span>
          </span>
          <Badge tone={tone}>{label}</Badge>
        </span>
        <span className="flex justify-between gap-3">
          <Figure name="Modo">{`${room.mode ?? '-'} números`}</Figure>
          <Figure name="Patrón">{room.pattern_type}</Figure>
          <Figure name="Costo por cartón" className="text-right">
            {`${bingoSign(room)} ${formatShortAmount(room.card_cost)}`}
          </Figure>
        </span>
        <span className="flex items-center gap-3 text-note font-semibold">
          <span className="h-1.5 grow overflow-hidden rounded-full bg-line">
            <span
              className="block h-full bg-accent"
              style={{ width: `${(100 * player_count) / max_players}%` }}
            />
          </span>
          {player_count}/{max_players}
          {isOpen && <ChevronRight className="-my-1 -mr-1 size-5 text-soft" />}
        </span>
        <span className="flex flex-wrap items-center justify-between gap-2 text-note text-soft empty:hidden">
          {toNumber(room.total_pot) > 0 && (
            <span>
              Pozo Acumulado <b className="text-body text-fire">{priceIn(room, room.total_pot)}</b>
            </span>
          )}
          {hindrance && <span>{hindrance}</span>}
          {isActive && <Badge tone="special">🎮 TU SALA</Badge>}
        </span>
      </CardButton>
      {mayClose && (
        <Extra>
          <AdminClose room={room} state={label} />
        </Extra>
      )}
    </div>
  )
}
