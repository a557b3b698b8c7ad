import { useQuery } from '@tanstack/react-query'
import { useAuth } from '@/core/session/session'
import { activeRideOf } from '@/transport/activeRide'
import { frameQueries } from '../queries'
import { NavigationButton } from './Navigation'

/** Opens the user's current ride. It stands at the end of the navigation while there is one. */
export function RideEntry({
  isOnDashboard,
  onOpen,
}: {
  isOnDashboard: boolean
  onOpen: () => void
}) {
  const { user } = useAuth()
  const { data: rides } = useQuery(frameQueries.rides(user?.id, isOnDashboard))
  const ride = activeRideOf(rides, user?.id)
  if (!ride) return null
  return (
    <NavigationButton
      // The driver is paid only once the customer confirms the arrival.
      label={ride.status === 'delivered_pending' ? 'Confirmar' : 'Viaje'}
      title="Solicitud de transporte activa"
      icon="🚗"
      onClick={onOpen}
    />
  )
}
