import { useEffect } from 'react'
import { Navigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { toast } from '@/ui/overlays/toast'

/**
 * Leads on from the page of a store that is no longer there. Whoever followed an old link or a printed
 * code would else take the lobby, or a visitor the login, for a fault of the application.
 */
export function StoreGone() {
  useEffect(() => void toast.error('Tienda no encontrada', { duration: 5000 }), [])
  return <Navigate replace to={paths.lobby} />
}
