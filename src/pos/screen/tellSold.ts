import { countOf, formatInvoiceNumber, formatUsd } from '@/core/format'
import { appQueryClient } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { orderQueries } from '@/store/orders/orderQueries'
import { isCancelled } from '@/store/orders/orderStatus'
import { toast } from '@/ui/overlays/toast'
import type { Charge } from '../checkout/charge'
import { unitsIn, without } from '../sale/cart'

/** Says that a sale has succeeded, and what its cashier still has to do. */
export function tellSold(
  storeId: WireId,
  { total, later, qrFires, order, account, cart, table_label }: Charge,
  { isNextWaiting, look }: { isNextWaiting: boolean; look: (invoiceNumber: number) => void },
): void {
  if (isNextWaiting) {
    const text = `Era la venta anterior, de ${formatUsd(total)}. Esta aún falta por cobrar.`
    toast(text, { duration: 6000 })
  } else if (!qrFires) {
    const text = later > 0 ? `Venta registrada. Quedan por pagar ${formatUsd(later)}` : null
    toast.success(text ?? 'Pago procesado con éxito')
  }
  const corrects = order.payment_method.meta?.corrects
  // The corrected invoice as it was read with the payment. If its Fires have paid this sale, it is
  // voided already.
  const before =
    corrects && appQueryClient.getQueryData(orderQueries.sale(storeId, corrects).queryKey)
  if (corrects && !(before && isCancelled(before.status))) {
    const text = `Anula la factura #${formatInvoiceNumber(corrects)} si esta venta la reemplaza. Si no ves «Anular», pídeselo a quien administra la tienda.`
    toast(text, { duration: 10_000, action: { label: 'Ver', onClick: () => look(corrects) } })
  }
  // What was left out of this payment is on the counter again, and still owed.
  const unpaid = unitsIn(without(account.lines, cart))
  if (unpaid > 0) toast(`Por cobrar en ${table_label}: ${countOf(unpaid, 'artículo')}`)
}
