import { useLocation } from 'react-router'
import { storeSection } from '@/core/links/paths'
import { useIsHidden } from '@/ui/overlays/closeRequests'

/** Whether a sale is being made out, at a till or in a shop: a notice would lie on its sum and first fields. */
export function useIsAtCheckout(): boolean {
  const section = storeSection(useLocation().pathname)?.section
  return useIsHidden() && (section === '' || section === 'pos')
}
