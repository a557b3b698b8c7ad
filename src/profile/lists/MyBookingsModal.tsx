/*
 * Lists the user's travel bookings in a dialog, one row for each booking. The caller hands in the
 * read, and `LoadedList` turns it into a loading, failure or empty text or into rows. Each row
 * gathers its facts as text first and offers the invoice at its end.
 */
import { Plane } from 'lucide-react'
import { clockNote, storeClock } from '@/core/dates/venezuela'
import { displayText } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { stateText } from '@/store/stateText'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, type Read } from '@/ui/lists/Loaded'
import { Sentence } from '../page/ProfileSection'
import type { MyTravelBooking } from '../records'
import { Lines } from './Lines'
import { ProfileSheetModal, TabLink } from './ProfileSheetModal'
import { bookingTitle, momentText, storeText } from './rowTexts'

/**
 * `count` stays undefined until the read has data, so the title has no badge at first; an empty
 * list then shows 0.
 */
export const MyBookingsModal = ({
  bookings,
  ...control
}: DialogControl & { bookings: Read<MyTravelBooking[]> }) => (
  <ProfileSheetModal
    {...control}
    icon={<Plane />}
    title="Mis reservas"
    count={bookings.data?.length}
  >
    <LoadedList
      label="Reservas"
      read={bookings}
      skeleton={<Sentence>Cargando reservas...</Sentence>}
      failure="Error al cargar tus reservas."
      empty="Aún no tienes reservas de viajes registradas."
    >
      {(booking) => <BookingRow key={booking.id} booking={booking} />}
    </LoadedList>
  </ProfileSheetModal>
)

function BookingRow({ booking }: { booking: MyTravelBooking }) {
  // The link needs both values: a booking with an invoice number but no `store_slug` shows the
  // number alone.
  const { store_slug, invoice_number } = booking
  const destination = displayText(booking.destination)
  const departure = momentText(storeClock(booking.departure_at))
  // A missing destination or departure leaves a falsy entry, not a label with nothing after it.
  // Seats use `??`, so 0 reads "Cupos: 0" and only null or undefined gives "-".
  const notes = [
    storeText(booking),
    `Estado: ${stateText(booking.status)}`,
    `Cupos: ${booking.seats ?? '-'}`,
    destination && `Destino: ${destination}`,
    departure && `Salida: ${departure}${clockNote()}`,
  ]
  return (
    <ListRow
      title={bookingTitle(booking)}
      note={<Lines of={notes} />}
      end={
        <span className="grid justify-items-end gap-2">
          #{invoice_number || '---'}
          {store_slug && invoice_number ? (
            <TabLink href={paths.invoice(store_slug, invoice_number)}>Ver factura</TabLink>
          ) : null}
        </span>
      }
    />
  )
}
