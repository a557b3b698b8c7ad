/*
 * Lists the places of one kind as large cards, each of which is a link to the place's page. The
 * query reads them page by page, and every card draws its cover, kind, name and city, then a row
 * of chips with the facts that the record has.
 */
import { useInfiniteQuery } from '@tanstack/react-query'
import { Link } from 'react-router'
import { formatCount, formatDate } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { positive } from '@/core/numbers'
import { FALLBACK_PLACE_COVER } from '@/core/settings'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { Photo } from '@/ui/Photo'
import { Skeleton } from '@/ui/Skeleton'
import { PagedList } from '../home/PagedList'
import { PictureChip } from '../home/PictureChip'
import { marketQueries } from '../queries'
import type { Place, PlaceKind } from '../records'
import { PLACE_LABELS } from './placeKinds'

export function Places({ kind }: { kind: PlaceKind }) {
  // The kind is part of the query key, so each kind has its own cached list and a change of kind
  // reads the other one.
  return (
    <PagedList
      read={useInfiniteQuery(marketQueries.places(kind))}
      failure="No pudimos cargar los lugares"
      skeleton={<Skeleton className="h-80 rounded-card!" />}
    >
      {(places) => (
        <div className="grid animate-appear grid-cols-1 gap-4">
          {places.map((place) => (
            <PlaceCard key={place.id} place={place} />
          ))}
        </div>
      )}
    </PagedList>
  )
}

/**
 * Builds the chips in a fixed order and drops the facts that are missing. The texts also serve as
 * React keys, so they must differ within a card, which their different leading signs see to.
 */
function chipsOf({ contact_phone, website_url, capacity, ...place }: Place): string[] {
  // The end is only a tail for the start date's chip, as in '📅 start - end', and without a start
  // it isn't shown.
  const end = place.event_end_date ? ` - ${formatDate(place.event_end_date)}` : ''
  // Missing facts leave falsy entries here, and flatMap turns each into an empty array. A place
  // with nothing but a website gives ['🌐 Web'].
  return [
    contact_phone && `📞 ${contact_phone}`,
    website_url && '🌐 Web',
    positive(capacity) && `👥 Aforo ${formatCount(capacity)}`,
    place.event_start_date && `📅 ${formatDate(place.event_start_date)}${end}`,
  ].flatMap((chip) => (chip ? [chip] : []))
}

/**
 * The whole card is one link, so the button at its foot is a span with a button's look: a link may
 * not contain a real button. Without a cover the coloured gradient stays visible, and a kind
 * without a label is called 'Evento'. An empty chip row is hidden, as it would still take up a gap
 * in the grid.
 */
function PlaceCard({ place }: { place: Place }) {
  const { id, name, cover_url, logo_url, location } = place
  return (
    <Link
      to={paths.place(place.slug)}
      className="overflow-hidden rounded-card border border-line bg-panel transition-colors duration-150 hover:border-faint"
    >
      <div className="relative h-48 bg-linear-to-br from-special to-accent text-white sm:h-64">
        {cover_url && (
          <Photo
            sources={[mediaUrlVersioned(cover_url, id), FALLBACK_PLACE_COVER]}
            className="absolute inset-0"
          />
        )}
        <div className="absolute inset-0 flex flex-col justify-between bg-linear-to-t from-veil/95 via-veil/75 via-30% to-transparent to-62% p-4">
          <PictureChip>{PLACE_LABELS[place.place_type] ?? 'Evento'}</PictureChip>
          <div className="flex items-center gap-3">
            {logo_url && (
              <Avatar
                isSquare
                name={name}
                src={mediaUrlVersioned(logo_url, id)}
                className="size-12"
              />
            )}
            <div className="min-w-0">
              <h2 className="truncate text-section">{name}</h2>
              {location?.city && <p className="text-note">📍 {location.city}</p>}
            </div>
          </div>
        </div>
      </div>
      <div className="grid gap-3 p-4">
        <div className="flex flex-wrap gap-2 empty:hidden">
          {chipsOf(place).map((chip) => (
            <Badge key={chip}>{chip}</Badge>
          ))}
        </div>
        <span className={buttonClass({ look: 'quiet', isWide: true })}>Ver tiendas en {name}</span>
      </div>
    </Link>
  )
}
