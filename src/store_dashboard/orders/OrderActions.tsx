import type { DialogPile } from '@/core/screens/dialogPile'
import type { Dashboard } from '@/store/dashboard'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsDeliveryCheck, nextOrderStatus } from '@/store/orders/orderStatus'
import { Button } from '@/ui/Button'
import { onFirstPress } from '@/ui/onFirstPress'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'
import { InvoiceMenu } from './InvoiceMenu'
import type { OrderSteps } from './useOrderSteps'

const DELIVERY_QUESTION =
  '¿Confirmas que el pedido fue entregado correctamente? Se liberará el pago al transportista.'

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
  const next = nextOrderStatus(order.status, isRestaurantMode)
  const isBusy = steps.isBusy(order)
  if (!next) {
    if (!awaitsDeliveryCheck(order)) return '-'
    return (
      <Button
        size="small"
        className="flex-1 whitespace-nowrap"
        icon={<span className="size-2 rounded-full bg-current motion-safe:animate-pulse" />}
        isBusy={isBusy}
        onClick={() => window.confirm(DELIVERY_QUESTION) && void steps.confirmDelivery(order)}
      >
        {isBusy ? 'Confirmando...' : 'Verificar Entrega 🔥'}
      </Button>
    )
  }
  return (
    <>
      <Button
        size="small"
        className="min-w-28 flex-1 whitespace-nowrap"
        disabled={isBusy}
        onClick={onFirstPress(() => steps.step(order, next.status))}
      >
        {next.label}
      </Button>
      <Button
        look="quiet"
        size="small"
        disabled={isBusy}
        onClick={onFirstPress(() => steps.step(order, 'cancelled'))}
      >
        Cancelar
      </Button>
      {access.canManageInvoices && <InvoiceMenu {...{ order, invoiceDialogs }} />}
    </>
  )
}
