/*
 * Shows the rooms of a lobby as a grid of cards, and offers the choice of currency that goes with
 * it. The state of the read is handled first, and only rooms that were read reach the grid. Each
 * caller draws its own card, while columns, keys and the empty case are settled here. The chosen
 * currency is held by the caller, too.
 */
import { type ReactNode, useDeferredValue } from 'react'
import { CardsInSight } from '@/ui/CardsInSight'
import { Loaded, NoRows, type Read } from '@/ui/Loaded'
import { SegmentedChoice } from '@/ui/SegmentedChoice'
import { useMediaQuery } from '@/ui/useMediaQuery'
import type { CurrencyFilter } from './wager'

interface RoomCards<Room> {
  label: string
  /** About how high a card is. */
  cardPx: number
  /** A sentence, or an `EmptyState`. */
  empty: ReactNode
  /**
   * Draws the card of one room. Its key is the room's `code`, so codes must be unique within a
   * list.
   */
  children: (room: Room) => ReactNode
}

/** A lobby's rooms as cards, however many there are. */
export function RoomList<Room extends { code: string }>({
  read,
  failure = 'No pudimos leer las salas',
  ...cards
}: RoomCards<Room> & { read: Read<readonly Room[]>; failure?: string }) {
  return <Loaded {...{ read, failure }}>{(rooms) => <Cards {...cards} rooms={rooms} />}</Loaded>
}

function Cards<Room extends { code: string }>({
  rooms,
  label,
  cardPx,
  empty,
  children,
}: RoomCards<Room> & { rooms: readonly Room[] }) {
  // A wide window matches both queries, so the wider one is asked first below: 80rem gives three
  // columns, 60rem two, 40rem one.
  const isTablet = useMediaQuery('(min-width: 48rem)', { noSsr: true })
  const isDesktop = useMediaQuery('(min-width: 72rem)', { noSsr: true })
  // The filter that was pressed answers first; the cards follow.
  const items = useDeferredValue(rooms)
  // Looks at the deferred rooms, like the grid, so that the message and the cards never mix two
  // lists.
  if (items.length === 0) return <NoRows>{empty}</NoRows>
  return (
    <CardsInSight
      {...{ label, items }}
      columns={isDesktop ? 3 : isTablet ? 2 : 1}
      rowPx={cardPx}
      keyOf={({ code }) => code}
    >
      {children}
    </CardsInSight>
  )
}

const FILTERS = [
  { value: 'all', label: 'Todos' },
  { value: 'coins', label: '💰 Coins' },
  { value: 'fires', label: '🔥 Fires' },
] as const

export const CurrencyChoice = (props: {
  value: CurrencyFilter
  onChange: (filter: CurrencyFilter) => void
}) => <SegmentedChoice label="Moneda de las salas" isLabelHidden options={FILTERS} {...props} />
