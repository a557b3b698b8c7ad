/*
 * Holds the parts from which the page of a place or a franchise is put together: the header with
 * its cover, the description, the contact card and the dates of an event. Outward addresses go
 * through one link component, which falls back to other content when the address can't be used.
 * Apart from the description, the parts leave out what the record doesn't have.
 */
import { ArrowUpRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatCount, formatMoment } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { positive } from '@/core/numbers'
import { FALLBACK_PLACE_COVER } from '@/core/settings'
import { Avatar } from '@/ui/Avatar'
import { Card } from '@/ui/Card'
import { Photo } from '@/ui/Photo'
import { PictureChip } from '../home/PictureChip'
import type { Place, StoreGroup } from '../records'

/** A link that opens in a new tab. Without a safe address, `otherwise` is shown. */
function OutwardLink(props: {
  to: string | null | undefined
  className: string
  otherwise: ReactNode
  children: ReactNode
}) {
  // A missing address and one that safeHref turns down end the same way, so callers can pass the
  // record's field as it is.
  const href = safeHref(props.to)
  if (!href) return props.otherwise
  return (
    <a href={href} target="_blank" rel="noopener noreferrer" className={props.className}>
      {props.children}
    </a>
  )
}

/**
 * The kind is the label on the chip, and it also stands in as the heading when the name is empty.
 */
export function GroupHeader({ group, kind }: { group: StoreGroup; kind: string }) {
  const { id, name, cover_url, logo_url, location, map_url } = group
  // Without a location or a city this is falsy and the whole line is left out. With the city
  // 'Mérida' it is '📍 Mérida', a link if the map address is usable and plain text if not.
  const city = location?.city && `📍 ${location.city}`
  return (
    <header className="relative flex min-h-72 items-end overflow-hidden rounded-card bg-veil text-white lg:min-h-84">
      <Photo
        isFirstInSight
        sources={[mediaUrlVersioned(cover_url, id), FALLBACK_PLACE_COVER]}
        className="absolute inset-0"
      />
      <div className="absolute inset-0 bg-linear-to-t from-veil via-veil/85 via-28% to-transparent to-65%" />
      <div className="relative flex min-w-0 items-end gap-3.5 p-4 lg:p-6">
        {logo_url && (
          <Avatar
            isSquare
            name={name}
            src={mediaUrlVersioned(logo_url, id)}
            className="size-16 lg:size-20"
          />
        )}
        <div className="grid min-w-0 justify-items-start gap-1">
          <PictureChip>{kind}</PictureChip>
          <h1 className="text-title wrap-anywhere lg:text-figure">{name || kind}</h1>
          {city && (
            <p className="text-note font-medium">
              <OutwardLink
                to={map_url}
                otherwise={city}
                className="py-3 underline underline-offset-4"
              >
                {city}
              </OutwardLink>
            </p>
          )}
        </div>
      </div>
    </header>
  )
}

/**
 * The card is drawn even for an empty text, so the caller decides whether there is a description.
 * Line breaks in the text are kept, while runs of spaces collapse.
 */
export const Description = ({ text }: { text: string }) => (
  <Card className="grid gap-2">
    <h2 className="text-section">Descripción</h2>
    <p className="wrap-anywhere whitespace-pre-line text-soft">{text}</p>
  </Card>
)

export function Contact({ group }: { group: StoreGroup }) {
  const { contact_phone, contact_email, website_url } = group
  // React prints a bare 0 from an && expression, so this must be a count above zero or a value
  // that React leaves blank.
  const capacity = positive(group.capacity)
  // Without this the card would show its heading over nothing. A website whose address is turned
  // down still counts, because it is then shown as plain text.
  if (!contact_phone && !contact_email && !website_url && !capacity) return null
  return (
    <Card className="grid justify-items-start gap-2.5 wrap-anywhere">
      <h2 className="text-section">Información</h2>
      {contact_phone && <p>📞 {contact_phone}</p>}
      {contact_email && <p>✉️ {contact_email}</p>}
      {capacity && <p>👥 Aforo: {formatCount(capacity)}</p>}
      <OutwardLink
        to={website_url}
        otherwise={website_url && <p>🌐 {website_url}</p>}
        className="-my-2.5 flex min-h-11 items-center gap-1.5 font-semibold text-accent hover:underline"
      >
        Sitio web <ArrowUpRight className="size-4" />
      </OutwardLink>
    </Card>
  )
}

/**
 * The start date decides whether there is a card at all: an end date alone shows nothing.
 */
export const EventDates = ({ place: { event_start_date, event_end_date } }: { place: Place }) =>
  event_start_date && (
    <Card className="grid gap-2.5">
      <p>📅 Inicio: {formatMoment(event_start_date)}</p>
      {event_end_date && <p>⏳ Fin: {formatMoment(event_end_date)}</p>}
    </Card>
  )
