import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useSessionRenewal } from '@/core/session/useSessionRenewal'

const RenewalDialog = lazyPart(() => import('./login/RenewalDialog').then((m) => m.RenewalDialog))

/**
 * Stands inside a payment, or any form that would hurt to lose. When the session expires there,
 * everything stays as it is, and the person signs in again in a dialog on top of it.
 */
export function SignInOnTheSpot() {
  const { isAsked, goToLogin } = useSessionRenewal()
  return (
    <MountOnOpen isOpen={isAsked} onClose={goToLogin}>
      <RenewalDialog isOpen={isAsked} onLeave={goToLogin} />
    </MountOnOpen>
  )
}
