/*
 * Writes the active shopping list to a PDF, grouped by supplier, when its button is pressed. The
 * items are read at that moment, and an empty list gives a message instead of a file. While
 * writing, one height runs down the page: each text is put at it and then moves it on, so room
 * must be checked before each put.
 */
import { createPdf } from '@/core/files/pdf'
import { useExport } from '@/core/files/useExport'
import { Button, type ButtonProps } from '@/ui/Button'
import { toast } from '@/ui/overlays/toast'
import type { ShoppingListItem } from '../shoppingRecords'
import { bySupplier, nameOf, quantityOf, quantityText } from './shoppingRules'

const TOP = 10
const BOTTOM = 280
const HEADING = 6

async function saveListPdf(items: readonly ShoppingListItem[]): Promise<void> {
  const pdf = await createPdf()
  pdf.put('Lista de compras (borrador)', 10, TOP, { size: 12 })
  let y = TOP + 8
  // Starts a new page once the text would pass BOTTOM. A heading at 274 stays, as its first line
  // then lands on 280; at 275 both move on.
  const makeRoom = (above = 0) => {
    if (y + above <= BOTTOM) return
    pdf.addPage()
    y = TOP
  }
  for (const [supplier, lines] of bySupplier(items)) {
    // A supplier's name never ends a page without its first line.
    makeRoom(HEADING)
    pdf.put(`Proveedor: ${supplier}`, 10, y, { size: 9, isBold: true })
    y += HEADING
    for (const line of lines) {
      makeRoom()
      // A price that is missing or the number 0 prints nothing.
      const price = line.unit_price_usdt
        ? `${String(line.unit_price_usdt).replace('.', ',')} USD`
        : ''
      const text = `- ${nameOf(line)} (${quantityText(quantityOf(line), line.unit)}) ${price}`
      pdf.put(text, 12, y, { size: 9 })
      y += 5
    }
    y += 4
  }
  pdf.save('lista-compras.pdf')
}

/** `read` gives the list as it is when the button is pressed. */
export function ExportListButton({
  read,
  ...button
}: ButtonProps & { read: () => Promise<readonly ShoppingListItem[]> }) {
  const saving = useExport({
    async write() {
      const items = await read()
      if (items.length > 0) await saveListPdf(items)
      else toast.error('No hay ítems en la lista activa')
    },
    failure: 'No se pudo generar el PDF',
  })
  return <Button look="quiet" {...button} isBusy={saving.isRunning} onClick={saving.run} />
}
