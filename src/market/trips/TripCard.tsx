/*
 * Shows a trip as a card in the market's list: cover, title, key facts, up to three highlights and
 * the price. The raw record goes through the helpers of tripFacts, which cope with missing
 * details, so the markup only has to leave out what is empty. The title's button is the one
 * element here that carries onClick. Its outline is stretched over the whole card for keyboard
 * focus but takes no pointer events. The small icon-and-text piece is exported and reused by the
 * trip's dialog.
 */
import { Bus, CalendarDays, Clock, Compass, MapPin, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { mediaUrlVersioned } from '@/core/links/media'
import { FALLBACK_TRIP_PHOTO } from '@/core/settings'
import { listOf } from '@/core/wire'
import { onePressOf } from '@/options/whatIsMissing'
import { freeSeats } from '@/store/products/trips'
import { Badge } from '@/ui/Badge'
import { Photo } from '@/ui/Photo'
import { MarketPrice } from '../home/MarketPrice'
import { PictureChip } from '../home/PictureChip'
import type { PublicTrip } from '../records'
import { durationOf, planOf, tripDay, tripImages } from './tripFacts'

/**
 * Each card starts its entrance this much after the one before: index 3 waits 240 ms, while index
 * 10 and every later one wait 800 ms.
 */
const ENTRANCE_STEP_MS = 80
/** Cards from here on appear together with this one: a fast scroller shouldn't wait for them. */
const LAST_STEP = 10

export function TripCard({
  trip,
  index,
  onClick,
}: {
  trip: PublicTrip
  /**
   * The position in the list, counted from 0; it only sets the entrance delay.
   */
  index: number
  onClick: () => void
}) {
  const plan = planOf(trip)
  return (
    <article
      data-openable
      style={{ transitionDelay: `${Math.min(index, LAST_STEP) * ENTRANCE_STEP_MS}ms` }}
      className="relative flex cursor-pointer flex-col rounded-card border border-line bg-panel transition-[opacity,translate] duration-400 hover:border-faint starting:translate-y-7.5 starting:opacity-0"
    >
      <Cover trip={trip} />
      <div className="flex grow flex-col gap-2 p-4">
        <h3 className="text-section">
          <button
            type="button"
            data-opener
            onClick={onClick}
            className="text-left outline-none after:pointer-events-none after:absolute after:inset-0 after:rounded-card focus-visible:after:outline-2 focus-visible:after:outline-accent"
          >
            {trip.name}
          </button>
        </h3>
        <p className="flex flex-wrap gap-x-3 gap-y-1 text-note text-soft">
          <Fact icon={<Bus />} text={plan.transport_type} />
          <Fact icon={<Clock />} text={durationOf(plan)} />
          <Fact icon={<Users />} text={`${freeSeats(plan)} cupos`} />
        </p>
        <div className="flex flex-wrap gap-1.5 overflow-hidden empty:hidden">
          {listOf(plan.highlights)
            .slice(0, 3)
            .map((highlight) => (
              <Badge key={highlight}>{highlight}</Badge>
            ))}
        </div>
        {trip.description && <p className="line-clamp-2 text-soft">{trip.description}</p>}
        <div className="mt-auto flex items-center justify-between gap-3 pt-1">
          <MarketPrice usd={onePressOf(trip).priceUsd} className="text-section" />
          <Badge tone="accent">Ver detalles</Badge>
        </div>
      </div>
    </article>
  )
}

/**
 * The picture part of the card. Its gradient background stays visible when the trip has no
 * picture, whereas FALLBACK_TRIP_PHOTO is a second source used only where there is a first one.
 */
function Cover({ trip }: { trip: PublicTrip }) {
  const { promo_badge, departure_at, destination } = planOf(trip)
  const images = tripImages(trip)
  // Undefined when there is no departure time, and then the calendar chip is left out.
  const departure = tripDay(departure_at)
  return (
    <div className="relative h-48 overflow-hidden rounded-t-[17px] bg-linear-to-br from-accent to-special text-white">
      {images[0] && (
        <Photo
          sources={[mediaUrlVersioned(images[0], trip.id), FALLBACK_TRIP_PHOTO]}
          className="absolute inset-0"
        />
      )}
      <div className="absolute inset-0 flex flex-col justify-between bg-linear-to-t from-veil/85 to-transparent to-45% p-3">
        <div className="flex items-start justify-between gap-2">
          <div className="flex flex-wrap gap-1.5">
            {promo_badge && <PictureChip>{promo_badge}</PictureChip>}
            {departure && (
              <PictureChip>
                <CalendarDays /> {departure}
              </PictureChip>
            )}
          </div>
          <span className="shrink-0">
            {images.length > 1 && <PictureChip>{images.length} fotos</PictureChip>}
          </span>
        </div>
        <div className="flex items-center gap-2 font-semibold">
          <Fact icon={<MapPin />} text={destination} />
          <Compass className="ml-auto size-9 shrink-0 rounded-full bg-white/20 p-2" />
        </div>
      </div>
    </div>
  )
}

/**
 * Without a text it renders nothing, not even the icon, so callers can pass optional values
 * unchecked. The returned element is still truthy, though: a parent that tests its children for
 * emptiness has to check the text itself.
 */
export const Fact = ({ icon, text }: { icon: ReactNode; text: string | undefined }) =>
  text && (
    <span className="inline-flex items-center gap-1.5 [&>svg]:size-[1.15em] [&>svg]:shrink-0">
      {icon} {text}
    </span>
  )
