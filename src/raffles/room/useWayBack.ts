import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'

/**
 * Leads out of a room: to the raffles for users whose navigation has them, otherwise to the
 * profile.
 */
export function useWayBack() {
  const { user, isAdmin } = useAuth()
  return isAdmin() || user?.home_store_id || user?.home_store_slug
    ? { to: paths.raffles, label: 'Volver a Rifas' }
    : { to: paths.profile, label: 'Volver a Perfil' }
}
