import { useLocation } from 'react-router'
import { storeSection } from '@/core/links/paths'
import { useIsHidden } from '@/ui/overlays/closeRequests'

/** Whether a till's payment is open: a notice would lie on the sum that its reader tells the customer. */
export function useTakesPayment(): boolean {
  const { pathname } = useLocation()
  return useIsHidden() && storeSection(pathname)?.section === 'pos'
}
