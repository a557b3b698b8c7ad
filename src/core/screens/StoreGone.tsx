import { useEffect } from 'react'
import { Navigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { toast } from '@/ui/overlays/toast'

/**
 * Leads from the page of a store that no longer exists to the lobby, and says why. Without a word,
 * an old link or printed code would seem to open the wrong page.
 */
export function StoreGone() {
  useEffect(() => void toast.error('Tienda no encontrada', { duration: 5000 }), [])
  return <Navigate replace to={paths.lobby} />
}
