/** Opens the browser's print dialog; the title becomes the name of the file that it saves. */
export function printInvoice(storeName: string | undefined, shownNumber: string): void {
  const { title, body } = document
  document.title = `${storeName || 'Factura'} - Factura ${shownNumber}`
  body.classList.add('print-invoice')
  try {
    window.print()
  } finally {
    body.classList.remove('print-invoice')
    document.title = title
  }
}
