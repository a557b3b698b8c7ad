/*
 * Holds two components that work apart from each other: one shows the facts of a travel plan, the
 * other edits the travellers of a booking. Neither keeps state. In the booking, the array of
 * passengers is the single source for both the number of seats and the cards; each edit goes to
 * the parent as a new array and comes back through the props.
 */
import { CalendarClock, CalendarDays, MapPin, Users } from 'lucide-react'
import { isAbroad } from '@/core/dates/venezuela'
import { formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Passenger } from '@/store/orders/cartRecords'
import { formatSchedule } from '@/store/orders/schedule'
import { freeSeats } from '@/store/products/trips'
import type { TravelPlan } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { NumberField } from '@/ui/fields/NumberField'
import { TextField } from '@/ui/fields/TextField'
import { List, ListRow } from '@/ui/lists/List'

/** The most seats in one booking: each one draws a card. */
const MAX_SEATS = 99

/** Where a trip goes, when, and what it holds. */
export function TripDetails({ plan }: { plan: TravelPlan }) {
  const { promo_badge, destination, transport_type, departure_at, meeting_point } = plan
  // If this comes back empty, the row stays and reads "Por definir", without the note about the
  // clock. The deadline below is treated differently: without one, its whole row is left out.
  const departure = formatSchedule(departure_at)
  const deadline = formatSchedule(plan.booking_deadline)
  // False unless `isAbroad()` holds, and then the rows get no note. Otherwise the note tells that
  // the times follow Venezuela's clock, not the reader's.
  const whoseClock = isAbroad() && 'Hora de Venezuela'
  // Only the first six are drawn, and the rest are dropped without a hint. A plan without
  // highlights gives an empty list, which hides the heading as well.
  const highlights = plan.highlights?.slice(0, 6) ?? []
  const includes = plan.includes?.slice(0, 4) ?? []
  // The row of badges hides itself when it is empty, so it leaves no gap in the grid. The
  // cancellation policy keeps the line breaks with which it was typed.
  return (
    <div className="grid gap-3 wrap-anywhere">
      <div className="flex flex-wrap gap-2 empty:hidden">
        {promo_badge && (
          <Badge isTyped tone="warning">
            {promo_badge}
          </Badge>
        )}
        {destination && (
          <Badge isTyped tone="accent">
            {destination}
          </Badge>
        )}
        {transport_type && <Badge isTyped>{transport_type}</Badge>}
      </div>
      <List>
        <ListRow
          icon={<CalendarDays />}
          title="Salida"
          end={departure || 'Por definir'}
          note={departure && whoseClock}
        />
        {/* The last day to book is shown, because many buyers wait for payday. */}
        {deadline && (
          <ListRow
            icon={<CalendarClock />}
            title="Reserva hasta"
            end={deadline}
            note={whoseClock}
          />
        )}
        <ListRow
          icon={<Users />}
          title="Cupos disponibles"
          end={`${formatCount(freeSeats(plan))} / ${formatCount(toNumber(plan.total_capacity))}`}
        />
        {meeting_point && (
          <ListRow icon={<MapPin />} title="Punto de encuentro" note={meeting_point} />
        )}
      </List>
      {highlights.length > 0 && (
        <div>
          <h3 className="font-semibold">Highlights</h3>
          <div className="mt-1.5 flex flex-wrap gap-2">
            {highlights.map((highlight) => (
              <Badge key={highlight} isTyped>
                {highlight}
              </Badge>
            ))}
          </div>
        </div>
      )}
      {includes.length > 0 && (
        <div>
          <h3 className="font-semibold">Incluye</h3>
          {includes.map((item) => (
            <p key={item} className="text-soft">
              - {item}
            </p>
          ))}
        </div>
      )}
      {plan.cancellation_policy && (
        <div>
          <h3 className="font-semibold">Política de cancelación</h3>
          <p className="whitespace-pre-line text-soft">{plan.cancellation_policy}</p>
        </div>
      )}
    </div>
  )
}

/** The travellers: one card for each seat. */
export function TripBooking({
  passengers,
  most = MAX_SEATS,
  onSeats,
  onPassengers,
}: {
  /**
   * One entry for each seat, in order. Its length is what the field for travellers shows, so no
   * second count can drift from it.
   */
  passengers: Passenger[]
  /** The highest number of seats, such as an offer's. */
  most?: number
  /** Absent if the seats are counted in the product's options. */
  onSeats?: (seats: number) => void
  /**
   * Gets the whole array, also if a single letter changed.
   */
  onPassengers: (passengers: Passenger[]) => void
}) {
  // Copies the array and the one traveller that changes, so the parent's objects stay as they are
  // and React sees new ones. `seat` counts from 0: the card "Pasajero 2" edits index 1.
  const edit = (seat: number, changes: Partial<Passenger>) =>
    onPassengers(
      passengers.map((passenger, index) =>
        index === seat ? { ...passenger, ...changes } : passenger,
      ),
    )
  // The cards are keyed by their place. A name would be a poor key: it changes with each letter,
  // and the field would lose its focus. A new number of seats is only reported; the parent has to
  // lengthen or shorten the array.
  return (
    <section className="grid gap-3">
      <h3 className="text-section">Datos de reserva</h3>
      {onSeats && (
        <NumberField
          label="Viajeros"
          value={passengers.length}
          min={1}
          max={most}
          onChange={onSeats}
        />
      )}
      {passengers.map(({ full_name, document_id }, seat) => (
        <Card
          key={seat}
          role="group"
          aria-label={`Pasajero ${seat + 1}`}
          className="grid gap-3 bg-raised sm:grid-cols-2"
        >
          <h4 className="font-semibold sm:col-span-2">Pasajero {seat + 1}</h4>
          <TextField
            label="Nombre completo"
            value={full_name}
            onChange={(text) => edit(seat, { full_name: text })}
          />
          <TextField
            label="Documento / cédula / pasaporte"
            value={document_id}
            onChange={(text) => edit(seat, { document_id: text })}
          />
        </Card>
      ))}
    </section>
  )
}
