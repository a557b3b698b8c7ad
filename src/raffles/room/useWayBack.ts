import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'

/** Where a room is left for: the raffles for those whose navigation has them, else the profile. */
export function useWayBack() {
  const { user, isAdmin } = useAuth()
  return isAdmin() || user?.home_store_id || user?.home_store_slug
    ? { to: paths.raffles, label: 'Volver a Rifas' }
    : { to: paths.profile, label: 'Volver a Perfil' }
}
