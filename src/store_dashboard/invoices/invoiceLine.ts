import { formatInvoiceNumber, formatUsd } from '@/core/format'
import type { Order } from '@/store/orders/orderRecords'

/** Says under a dialog's title which sale it is about. */
export const invoiceLine = ({ invoice_number, code, total_usdt }: Order) =>
  `Factura #${formatInvoiceNumber(invoice_number ?? code)} · ${formatUsd(total_usdt)}`
