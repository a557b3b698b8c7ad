import { Ban, Ellipsis, History, Pencil } from 'lucide-react'
import type { DialogPile } from '@/core/screens/dialogPile'
import type { Dashboard } from '@/store/dashboard'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsDeliveryCheck, nextOrderStatus } from '@/store/orders/orderStatus'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { onFirstPress } from '@/ui/onFirstPress'
import { Menu } from '@/ui/overlays/Menu'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'
import type { OrderSteps } from './useOrderSteps'

const DELIVERY_QUESTION =
  '¿Confirmas que el pedido fue entregado correctamente? Se liberará el pago al transportista.'

export function OrderActions({
  order,
  dashboard: { access, isRestaurantMode },
  steps,
  invoiceDialogs: { open },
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
      {access.canManageInvoices && (
        <Menu
          trigger={
            <IconButton
              isPlain
              label="Opciones de la factura"
              icon={<Ellipsis />}
              className="-my-1 -mr-2"
            />
          }
          items={[
            {
              label: 'Anular',
              icon: <Ban />,
              isDangerous: true,
              onSelect: () => open('void', order),
            },
            { label: 'Editar', icon: <Pencil />, onSelect: () => open('edit', order) },
            { label: 'Log', icon: <History />, onSelect: () => open('audit', order) },
          ]}
        />
      )}
    </>
  )
}
