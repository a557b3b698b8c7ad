import { type PrintOptions, printPage } from '@/core/files/printPage'

/** Prints a sale's invoice; as a file it is named after its store and number. */
export function printInvoice(
  storeName: string | undefined,
  shownNumber: string,
  layout: Pick<PrintOptions, 'paper' | 'only' | 'page'>,
): void {
  const title = `${storeName || 'Factura'} - Factura ${shownNumber}`
  printPage({ ...layout, title, bodyClass: 'print-invoice' })
}
