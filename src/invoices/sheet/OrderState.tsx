import type { Invoice, OrderStatus } from '@/store/orders/orderRecords'
import { awaitsAcceptance, isCancelled } from '@/store/orders/orderStatus'
import { refundAdvice } from '@/store/orders/paymentsDue'
import { Notice } from '@/ui/Badge'

const STEPS: Partial<Record<OrderStatus, string>> = {
  pending: 'La tienda aún no ha aceptado este pedido',
  confirmed: 'La tienda aceptó este pedido',
  preparing: 'La tienda aceptó este pedido',
  ready: 'Este pedido está listo',
}

/** How far the order has come: a guest, who gets no message, has only this to follow it. */
export function OrderState({ invoice }: { invoice: Invoice }) {
  const { status } = invoice
  const isRungUp = status === 'pending' && !awaitsAcceptance(invoice)
  const step = status && !isRungUp && STEPS[status]
  return (
    <div role="status" className="empty:hidden">
      {isCancelled(status) && (
        <Notice tone="bad" title={status === 'void' ? 'Factura anulada' : 'Pedido cancelado'}>
          {refundAdvice(invoice)}
        </Notice>
      )}
      {step && <p className="font-semibold print:hidden">{step}</p>}
    </div>
  )
}
