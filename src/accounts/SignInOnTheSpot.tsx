import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import { useSessionRenewal } from '@/core/useSessionRenewal'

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
