import { type PrintOptions, printPage } from '@/core/files/printPage'

/** Prints an invoice. A file is named after the store and the number. */
export function printInvoice(
  storeName: string | undefined,
  shownNumber: string,
  layout: Pick<PrintOptions, 'paper' | 'only' | 'page'>,
): void {
  const title = `${storeName || 'Factura'} - Factura ${shownNumber}`
  printPage({ ...layout, title, bodyClass: 'print-invoice' })
}
