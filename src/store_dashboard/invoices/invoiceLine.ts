import { formatInvoiceNumber, formatUsd } from '@/core/format'
import type { Order } from '@/store/orders/orderRecords'

/** Names the sale below a dialog's title. */
export const invoiceLine = ({ invoice_number, code, total_usdt }: Order) =>
  `Factura #${formatInvoiceNumber(invoice_number ?? code)} · ${formatUsd(total_usdt)}`
