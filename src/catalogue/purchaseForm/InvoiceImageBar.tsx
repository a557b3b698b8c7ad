/*
 * Lets the user pick a photo of an invoice and have it read on the server, as a preview or to
 * extract its data. The photo is kept in the form's draft, from where it is shown and sent to the
 * endpoint of the chosen mode. The answer goes back into the draft through applyInvoiceReading,
 * which is told the mode. Picking and reading are both handed to form.finishFirst.
 */
import { X } from 'lucide-react'
import { readPhoto } from '@/core/files/photos'
import { http } from '@/core/net/http'
import { useWrite } from '@/core/writes/useWrite'
import { purchasesPath } from '@/store/stock/purchaseQueries'
import type { PurchaseOcrResult } from '@/store/stock/purchaseRecords'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { applyInvoiceReading, type ReadingMode } from './draft'
import { ImageButton } from './ImageButton'
import type { PurchaseForm } from './usePurchaseInvoiceForm'

/** Large enough for small print to stay legible. */
const PHOTO_SIDE_PX = 2400

const READINGS = {
  preview: {
    label: 'Leer factura',
    running: 'Leyendo...',
    success: 'El asistente analizó la factura (preview)',
    failure: 'No se pudo leer la factura',
  },
  extract: {
    label: 'Extraer datos',
    running: 'Extrayendo...',
    success: 'Factura analizada y cargada en el formulario',
    failure: 'No se pudo extraer la factura',
  },
}

function useReading(mode: ReadingMode, { store, rate, reads, change }: PurchaseForm) {
  // The success and failure texts go to the write. The label and the running text are returned
  // with it, for the button.
  const { success, failure, ...texts } = READINGS[mode]
  // A list that hasn't loaded counts as empty, so a reading that arrives before it is applied
  // without those records.
  const known = {
    suppliers: reads.suppliers.data ?? [],
    products: reads.products.data ?? [],
    ingredients: reads.ingredients.data ?? [],
  }
  const reading = useWrite({
    send: (photo: string) =>
      http.post<PurchaseOcrResult | undefined>(`${purchasesPath(store.id)}/ocr-${mode}`, {
        invoice_image_url: photo,
      }),
    refreshes: { nothingBecause: 'a reading stores nothing' },
    success,
    failure,
    // The photo is the one that was sent: the draft may hold another one by now, or none, as the
    // picture can be removed during a reading. An empty answer is applied as a reading without
    // data.
    onSuccess: (answer, photo) =>
      change((now) => applyInvoiceReading(now, answer ?? {}, { mode, photo, rate, ...known })),
  })
  return { ...reading, ...texts }
}

export function InvoiceImageBar({ form }: { form: PurchaseForm }) {
  const { invoiceImage, hasLostImage } = form.draft
  // Both hooks must run on every render and in the same order, so neither mode can be left out by
  // a condition here.
  const readings = [useReading('preview', form), useReading('extract', form)]
  // One running reading disables both buttons, so that two answers don't change the draft at the
  // same time.
  const isReading = readings.some(({ isRunning }) => isRunning)

  const choose = async (file: File) => {
    // A photo that can't be read gives an error, and the draft then keeps the picture it had. A
    // good one also clears the request to upload the lost photo again.
    const { base64, error } = await readPhoto(file, { maxSide: PHOTO_SIDE_PX })
    if (error) toast.error(error)
    else form.change({ invoiceImage: base64, hasLostImage: false })
  }

  return (
    <div className="flex flex-wrap items-center gap-2 rounded-card border border-dashed border-line p-3">
      <ImageButton onPick={(file) => form.finishFirst(choose(file))}>Subir imagen</ImageButton>
      {readings.map(({ label, running, isRunning, run }) => (
        <Button
          key={label}
          look="quiet"
          size="small"
          disabled={!invoiceImage || isReading}
          isBusy={isRunning}
          onClick={() => form.finishFirst(run(invoiceImage))}
        >
          {isRunning ? running : label}
        </Button>
      ))}
      {hasLostImage && <p className="text-note text-coin">Vuelve a subir la foto de la factura.</p>}
      {invoiceImage && (
        <span className="ml-auto flex items-center">
          <img src={invoiceImage} alt="Preview" className="size-11 rounded-lg object-cover" />
          <IconButton
            isPlain
            label="Quitar la imagen de la factura"
            icon={<X />}
            onClick={() => form.change({ invoiceImage: '' })}
          />
        </span>
      )}
    </div>
  )
}
