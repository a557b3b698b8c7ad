import { type ReactNode, startTransition, useDeferredValue, useState } from 'react'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Loaded, NoRows, type Read } from '@/ui/lists/Loaded'
import type { CurrencyFilter } from './wager'

const CARDS_A_STEP = 12

interface RoomCards<Room> {
  label: string
  /** The approximate height of a card. */
  cardPx: number
  /** A sentence, or an `EmptyState`. */
  empty: ReactNode
  children: (room: Room) => ReactNode
}

/**
 * A lobby's rooms as cards. More appear as the end of the list comes near. There are hundreds of
 * rooms at most, so a lobby does without the heavier `CardsInSight`.
 */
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
  // Deferred, so that the pressed filter is marked at once and the cards follow.
  const items = useDeferredValue(rooms)
  const [count, setCount] = useState(CARDS_A_STEP)
  const growWhenNear = (end: HTMLElement | null) => {
    if (!end) return
    const grow = () => startTransition(() => setCount(count + CARDS_A_STEP))
    const observer = new IntersectionObserver((seen) => seen.at(-1)?.isIntersecting && grow(), {
      rootMargin: '1500px',
    })
    observer.observe(end)
    return () => observer.disconnect()
  }
  if (items.length === 0) return <NoRows>{empty}</NoRows>
  return (
    <div>
      <div
        role="list"
        aria-label={label}
        className="-m-1.5 grid grid-cols-1 md:grid-cols-2 xl:grid-cols-3"
      >
        {items.slice(0, count).map((room) => (
          <div
            key={room.code}
            role="listitem"
            // The gaps are padding: `content-visibility` cuts off a focus ring outside the box.
            className="p-1.5 [content-visibility:auto]"
            style={{ containIntrinsicBlockSize: `auto ${cardPx}px` }}
          >
            {children(room)}
          </div>
        ))}
      </div>
      {count < items.length && <div ref={growWhenNear} style={{ height: cardPx }} />}
    </div>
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
