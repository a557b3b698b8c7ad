/*
 * Draws the buttons that move an active order on: its next step or the check of a delivery, then
 * cancelling and the invoice menu. The order's status and the kind of store decide which appear,
 * and the steps object passed in carries out the change. A delivery is confirmed only after a
 * question that may also remind staff of the driver's cash.
 */
import type { DialogPile } from '@/core/screens/dialogPile'
import type { Dashboard } from '@/store/dashboard'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsDeliveryCheck, chargedAnew, nextOrderStatus } from '@/store/orders/orderStatus'
import { cashFromDriver } from '@/store/orders/paymentsDue'
import type { OrderSteps } from '@/store/orders/useOrderSteps'
import { Button } from '@/ui/Button'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'
import { InvoiceMenu } from './InvoiceMenu'

/** Asks before a delivery is confirmed. That counts its cash, which must be in the drawer by then. */
function deliveryQuestion(order: Order): string {
  // The sentences about a new charge and about cash are left out when there is nothing to say, so
  // the question itself may stand alone.
  const cash = cashFromDriver(order)
  return [
    chargedAnew(order),
    '¿Confirmas que el pedido fue entregado correctamente? Se liberará el pago al transportista.',
    cash && `Recibe antes los ${cash} que cobró.`,
  ]
    .filter(Boolean)
    .join(' ')
}

export function OrderActions({
  order,
  dashboard: { access, isRestaurantMode },
  steps,
  invoiceDialogs,
}: {
  order: Order
  dashboard: Dashboard
  steps: OrderSteps
  invoiceDialogs: DialogPile<InvoiceDialogs>
}) {
  // Depends on the kind of store as well as the status; without a next step there is neither a
  // cancel button nor an invoice menu.
  const next = nextOrderStatus(order.status, isRestaurantMode)
  // Asked for this order, and it blocks the step and cancel buttons while a change runs, so that a
  // second press can't start another.
  const isBusy = steps.isBusy(order)
  // Confirming the delivery also completes the order. Completing it first would count its cash in no shift.
  const isBrought = awaitsDeliveryCheck(order)
  // A dash fills the place only if both are missing. A brought order without a next step still
  // gets its confirm button.
  if (!next && !isBrought) return '-'
  // The delivery check takes the place of the next step and never stands beside it, whereas
  // cancelling stays possible in both cases as long as a next step exists.
  return (
    <>
      {isBrought ? (
        <Button
          size="small"
          className="flex-1 whitespace-nowrap"
          icon={<span className="size-2 rounded-full bg-current motion-safe:animate-pulse" />}
          isBusy={isBusy}
          onClick={() =>
            window.confirm(deliveryQuestion(order)) && void steps.confirmDelivery(order)
          }
        >
          {isBusy ? 'Confirmando...' : 'Verificar Entrega 🔥'}
        </Button>
      ) : (
        next && (
          <Button
            size="small"
            className="min-w-28 flex-1 whitespace-nowrap"
            data-weighty
            disabled={isBusy}
            onClick={() => steps.step(order, next.status)}
          >
            {next.label}
          </Button>
        )
      )}
      {next && (
        <>
          <Button
            look="quiet"
            size="small"
            data-weighty
            disabled={isBusy}
            onClick={() => steps.step(order, 'cancelled')}
          >
            Cancelar
          </Button>
          {access.canManageInvoices && <InvoiceMenu {...{ order, invoiceDialogs }} />}
        </>
      )}
    </>
  )
}
