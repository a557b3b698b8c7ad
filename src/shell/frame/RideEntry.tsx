import { useQuery } from '@tanstack/react-query'
import { useAuth } from '@/core/session/session'
import { activeRideOf } from '@/transport/activeRide'
import { frameQueries } from '../queries'
import { NavigationButton } from './Navigation'

/** The way to one's ride under way, which ends the navigation as long as there is one. */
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
      // The driver isn't paid until then.
      label={ride.status === 'delivered_pending' ? 'Confirmar' : 'Viaje'}
      title="Solicitud de transporte activa"
      icon="🚗"
      onClick={onOpen}
    />
  )
}
