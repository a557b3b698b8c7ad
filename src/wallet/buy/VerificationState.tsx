/*
 * Turns the state of a payment check into one message with its buttons. A check under way comes
 * first, then the status of the last outcome decides; with no outcome or another status, the
 * payment counts as still waiting. Each case goes through State, which lays out the icon, title,
 * text and actions alike.
 */
import { BadgeCheck, CircleCheck, CircleX } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatAmount } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { DialogActions } from '@/ui/overlays/Dialog'
import { Spinner } from '@/ui/Spinner'
import type { TxVerification, UsdtNetwork } from '../records'
import { NETWORKS } from './networks'

/** How far the check of a payment has come, and what can be done meanwhile. */
export function VerificationState({
  outcome,
  isChecking,
  checkNow,
  network,
  fires,
  onClose,
}: {
  outcome: TxVerification | null | undefined
  isChecking: boolean
  checkNow: () => void
  network: UsdtNetwork
  /**
   * The Fires to name in the success text. Only null or undefined falls back to the amount of the
   * outcome; a 0 is shown as it is.
   */
  fires: number | string | undefined
  onClose: () => void
}) {
  // Shared by both waiting states, so the buttons stay the same when a manual check begins or
  // ends.
  const whileWaiting = (
    <>
      <Button look="quiet" onClick={onClose}>
        Cerrar y seguir
      </Button>
      <Button onClick={checkNow}>Verificar ahora</Button>
    </>
  )
  // Has to come before the switch: during a retry the outcome still holds the earlier result, and
  // "Verificación fallida" would stay on the screen.
  if (isChecking)
    return <State icon={<Spinner />} title="Consultando transacción..." actions={whileWaiting} />

  switch (outcome?.verification_status) {
    case 'auto_approved':
      return (
        <State
          icon={<CircleCheck className="text-good" />}
          title="¡Pago verificado y aprobado!"
          actions={<Button onClick={onClose}>¡Listo!</Button>}
        >
          Tus {formatAmount(fires ?? outcome.amount)} fuegos ya fueron acreditados a tu cuenta.
        </State>
      )
    // Confirmed on the chain, but not credited yet: an administrator still has to approve it. So
    // there is nothing to retry, only a button to close.
    case 'verified':
      return (
        <State
          icon={<BadgeCheck className="text-good" />}
          title="Pago verificado en blockchain"
          actions={<Button onClick={onClose}>Entendido</Button>}
        >
          Tu transacción fue confirmada correctamente. Como supera el umbral de auto-aprobación, un
          administrador la aprobará en breve.
        </State>
      )
    // Not a dead end, since checkNow can ask again. An empty error text counts as none and gives
    // way to the general advice with the support link.
    case 'verification_failed':
      return (
        <State
          icon={<CircleX className="text-bad" />}
          title="Verificación fallida"
          actions={
            <>
              <Button look="quiet" onClick={onClose}>
                Cerrar
              </Button>
              <Button onClick={checkNow}>Reintentar verificación</Button>
            </>
          }
        >
          {outcome.verification_data?.error || (
            <>
              No se pudo verificar la transacción. Revisa que el hash y el monto sean correctos, o{' '}
              <SupportLink>contacta soporte</SupportLink>.
            </>
          )}
        </State>
      )
    default:
      return (
        <State icon={<Spinner />} title="Verificando en la blockchain..." actions={whileWaiting}>
          Esperando confirmaciones de red. Esto puede tardar {NETWORKS[network].time}.
        </State>
      )
  }
}

/**
 * Every branch above returns this component in the same place, so React keeps the status element
 * and changes what is in it, which screen readers can then announce. The actions stay outside, so
 * that their labels aren't read out with the message.
 */
function State({
  icon,
  title,
  children,
  actions,
}: {
  icon: ReactNode
  title: string
  children?: ReactNode
  actions?: ReactNode
}) {
  return (
    <>
      <div role="status">
        <EmptyState icon={icon} title={title}>
          {children}
        </EmptyState>
      </div>
      {actions && <DialogActions>{actions}</DialogActions>}
    </>
  )
}
