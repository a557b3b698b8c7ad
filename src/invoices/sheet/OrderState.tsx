import { useAuth } from '@/core/session/session'
import type { Invoice, OrderStatus } from '@/store/orders/orderRecords'
import { awaitsAcceptance, isCancelled } from '@/store/orders/orderStatus'
import { owedOnReceipt, refundAdvice, refundDue } from '@/store/orders/paymentsDue'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { Notice } from '@/ui/Badge'

const STEPS: Partial<Record<OrderStatus, string>> = {
  pending: 'La tienda aún no ha aceptado este pedido',
  confirmed: 'La tienda aceptó este pedido',
  preparing: 'La tienda aceptó este pedido',
  ready: 'Este pedido está listo',
}

/** How far the order has come: a guest, who gets no message, has only this to follow it. */
export function OrderState({ invoice, slug }: { invoice: Invoice; slug: string }) {
  const { status } = invoice
  const isRungUp = status === 'pending' && !awaitsAcceptance(invoice)
  const step = status && !isRungUp && STEPS[status]
  const owed = step && owedOnReceipt(invoice)
  return (
    <div role="status" className="empty:hidden">
      {isCancelled(status) && (
        <Notice tone="bad" title={status === 'void' ? 'Factura anulada' : 'Pedido cancelado'}>
          <Refund {...{ invoice, slug }} />
        </Notice>
      )}
      {step && <p className="font-semibold print:hidden">{step}</p>}
      {owed && <p className="print:hidden">Por pagar al recibirlo: {owed}</p>}
    </div>
  )
}

/** Both sides read the same page: one has to ask for the money, the other to give it back. */
function Refund({ invoice, slug }: { invoice: Invoice; slug: string }) {
  const { user } = useAuth()
  const isBuyer = user !== null && invoice.customer_id === user.id
  const { data: staff, isLoading } = useStoreStaff(user && !isBuyer ? slug : '')
  if (isLoading) return null
  return staff ? refundDue(invoice, invoice.customer?.name) : refundAdvice(invoice)
}
