/*
 * Shows one trip in a dialog, with its pictures fading behind the content and a side column for
 * thumbnails, facts and booking. The index of the shown picture lives in the dialog component and
 * is shared by the background and the thumbnails, so the timer and a press on a thumbnail move
 * both together. The number of travellers is kept apart, in the booking card, and leaves it only
 * when the reserve button calls onAddToCart. What happens to the dialog and the cart after that is
 * the caller's business.
 */
import { ExternalLink, MapPin, Share2 } from 'lucide-react'
import { useState } from 'react'
import { copyLink } from '@/core/links/clipboard'
import { storeUrl } from '@/core/links/links'
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { onePressOf } from '@/options/whatIsMissing'
import { formatSchedule } from '@/store/orders/schedule'
import { freeSeats } from '@/store/products/trips'
import type { TravelPlan } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Stepper } from '@/ui/fields/Stepper'
import { IconButton } from '@/ui/IconButton'
import { Dialog, DialogColumns } from '@/ui/overlays/Dialog'
import { Photo } from '@/ui/Photo'
import { useTimeout } from '@/ui/useTimeout'
import { MarketPrice } from '../home/MarketPrice'
import type { PublicTrip } from '../records'
import { Fact } from './TripCard'
import { durationOf, planOf, tripDay, tripImages } from './tripFacts'
import { TripSections } from './TripSections'

/**
 * How long a picture stays before the next one; it must remain longer than the 1500 ms fade in
 * Scenery, or a fade would be cut off by the next.
 */
const IMAGE_MS = 5000

interface Reservable {
  trip: PublicTrip
  onAddToCart: (trip: PublicTrip, travellers: number) => void
}

/** A trip over the whole screen, on a background of its own pictures. */
export function TripDetailModal({ trip, onAddToCart, ...control }: DialogControl & Reservable) {
  const plan = planOf(trip)
  const images = tripImages(trip).map((image) => mediaUrl(image))
  const [shown, setShown] = useState(0)
  // A closed dialog or a single picture needs no timer, and null is passed as the delay then. This
  // also keeps the modulo below from running with zero pictures.
  const isTurning = control.isOpen && images.length > 1
  // Wraps round at the end: with three pictures, index 2 is followed by (2 + 1) % 3 = 0.
  useTimeout(isTurning ? IMAGE_MS : null, () => setShown((shown + 1) % images.length), shown)

  return (
    <Dialog
      {...control}
      title={trip.name}
      note={
        <span className="mt-1.5 flex flex-wrap items-center gap-x-3 gap-y-1 empty:hidden">
          {plan.promo_badge && <Badge tone="warning">{plan.promo_badge}</Badge>}
          <Fact icon={<MapPin />} text={plan.destination} />
        </span>
      }
      scenery={<Scenery {...{ images, shown }} />}
    >
      <DialogColumns
        aside={
          <>
            {images.length > 1 && <Thumbnails {...{ images, shown }} onShow={setShown} />}
            <Facts plan={plan} />
            <Reservation {...{ trip, onAddToCart }} />
          </>
        }
      >
        <TripSections trip={trip} />
      </DialogColumns>
    </Dialog>
  )
}

interface Slides {
  images: string[]
  shown: number
}

/**
 * All pictures stay mounted on top of each other and only their opacity changes. Rendering just
 * the shown one would lose the cross-fade, since the old picture would vanish at once.
 */
const Scenery = ({ images, shown }: Slides) => (
  <>
    {images.map((image, index) => (
      <Photo
        key={index}
        sources={[image]}
        className={cx(
          'absolute inset-0 transition-opacity duration-1500',
          index === shown ? 'opacity-25' : 'opacity-0',
        )}
      />
    ))}
    <div className="absolute inset-0 bg-linear-to-b from-transparent to-panel" />
  </>
)

/**
 * aria-pressed does two jobs: it tells assistive technology which picture is shown, and the accent
 * border is styled from it.
 */
const Thumbnails = ({ images, shown, onShow }: Slides & { onShow: (index: number) => void }) => (
  <div className="no-scrollbar -m-1 flex gap-2 overflow-x-auto p-1">
    {images.map((image, index) => (
      <button
        key={index}
        type="button"
        aria-label={`Foto ${index + 1}`}
        aria-pressed={index === shown}
        onClick={() => onShow(index)}
        className="h-28 min-w-32 flex-1 overflow-hidden rounded-field border-2 border-transparent aria-pressed:border-accent md:h-36"
      >
        <Photo sources={[image]} className="size-full" />
      </button>
    ))}
  </div>
)

function Facts({ plan }: { plan: TravelPlan }) {
  // Pairs of label and value; those with an empty value are dropped by the filter. The seats entry
  // always stays, because even with no free seats its text, such as "0 / 12", isn't empty.
  const facts = [
    ['Salida', tripDay(plan.departure_at)],
    ['Retorno', tripDay(plan.return_at)],
    // With the hour: people take a date alone for the whole day.
    ['Reserva hasta', formatSchedule(plan.booking_deadline)],
    ['Duración', durationOf(plan)],
    ['Cupos', `${freeSeats(plan)} / ${toNumber(plan.total_capacity)}`],
  ].filter(([, value]) => value)
  return (
    <dl className="flex flex-wrap gap-2">
      {facts.map(([name, value]) => (
        <div key={name} className="flex-1 rounded-field border border-line bg-panel p-2.5">
          <dt className="text-note text-soft">{name}</dt>
          <dd className="font-bold whitespace-nowrap">{value}</dd>
        </div>
      ))}
    </dl>
  )
}

/**
 * The price is for one person and doesn't change with the number of travellers. It comes from
 * onePressOf, as on the card, so both show the same amount.
 */
function Reservation({ trip, onAddToCart }: Reservable) {
  const [travellers, setTravellers] = useState(1)
  // Falsy when the store's link isn't accepted as an address. The button is then left out and the
  // store's text is shown as plain text instead, so that it isn't lost.
  const outside = safeHref(trip.external_link)
  // Points to the store's page with the trip's id as a parameter, encoded so that special
  // characters can't break the query.
  const link = `${storeUrl(trip.store_slug)}?trip=${encodeURIComponent(trip.id)}`
  return (
    <Card className="grid gap-3">
      <div className="flex items-center gap-2">
        <div className="min-w-0 flex-1">
          <div className="text-note text-soft">Inversión por persona</div>
          <MarketPrice usd={onePressOf(trip).priceUsd} className="text-title" />
        </div>
        <IconButton
          label="Compartir viaje"
          icon={<Share2 />}
          onClick={() => void copyLink(link, { copied: 'Link del viaje copiado' })}
        />
        {outside && (
          <IconButton
            label="Abrir link externo"
            icon={<ExternalLink />}
            onClick={() => window.open(outside, '_blank', 'noopener,noreferrer')}
          />
        )}
      </div>
      {!outside && trip.external_link && (
        <p className="text-note wrap-anywhere text-soft">{trip.external_link}</p>
      )}
      <div className="flex items-center justify-between font-semibold">
        Viajeros:
        <Stepper
          label="Viajeros"
          count={travellers}
          min={1}
          max={freeSeats(planOf(trip))}
          onStep={(by) => setTravellers(travellers + by)}
        />
      </div>
      <Button onClick={() => onAddToCart(trip, travellers)}>Reservar ahora</Button>
    </Card>
  )
}
