/*
 * Previews the user's first two bookings and opens all of them in a dialog. A single query result
 * feeds the summary, the refetch on news and the dialog, so they stay in step.
 */
import { useQuery } from '@tanstack/react-query'
import { Plane } from 'lucide-react'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { lazyPart } from '@/core/screens/lazyPart'
import { stateText } from '@/store/stateText'
import { ListRow } from '@/ui/lists/List'
import { profileQueries } from '../queries'
import { Lines } from './Lines'
import { bookingTitle, storeText } from './rowTexts'
import { Summary } from './Summary'

/**
 * The code of the full list is split off by the dynamic import.
 */
const MyBookingsModal = lazyPart(() => import('./MyBookingsModal').then((m) => m.MyBookingsModal))

export function MyBookings({ userId }: { userId: string }) {
  const bookings = useQuery(profileQueries.bookings(userId))
  useRefetchOnNews(bookings)
  // `count` covers all bookings, not just the two rows: with 5 bookings it is 5. A booking without
  // an invoice number ends in "#---".
  return (
    <Summary
      icon={<Plane />}
      title="Mis Reservas"
      read={bookings}
      count={bookings.data?.length ?? 0}
      failure="Error al cargar reservas"
      empty="Aún no tienes reservas registradas."
      all={(control) => <MyBookingsModal {...control} bookings={bookings} />}
    >
      {bookings.data?.slice(0, 2).map((booking) => (
        <ListRow
          key={booking.id}
          title={bookingTitle(booking)}
          note={<Lines of={[storeText(booking), `Estado: ${stateText(booking.status)}`]} />}
          end={`#${booking.invoice_number || '---'}`}
        />
      ))}
    </Summary>
  )
}
