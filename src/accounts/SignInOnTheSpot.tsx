import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useSessionRenewal } from '@/core/session/useSessionRenewal'

const RenewalDialog = lazyPart(() => import('./login/RenewalDialog').then((m) => m.RenewalDialog))

/**
 * Stands inside a payment, or any form that takes long to fill in. If the session expires
 * there, everything stays, and the user signs in again in a dialog above it.
 */
export function SignInOnTheSpot() {
  const { isAsked, goToLogin } = useSessionRenewal()
  return (
    <MountOnOpen isOpen={isAsked} onClose={goToLogin}>
      <RenewalDialog isOpen={isAsked} onLeave={goToLogin} />
    </MountOnOpen>
  )
}
