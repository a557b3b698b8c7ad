/*
 * Shows who bought, from whom and when, for reading on screen and on paper. `InvoiceDocument` puts
 * `Letterhead` with the store's own data on top, then the supplier, day and notes of the invoice,
 * and beside them its photo as a button that opens it through `openPhoto`. Optional parts are left
 * out when empty, while a missing supplier or store name gets a substitute text.
 */
import { useState } from 'react'
import { displayText, formatDate, formatTime } from '@/core/format'
import { mediaUrl, mediaUrlVersioned } from '@/core/links/media'
import { useAuth } from '@/core/session/session'
import type { Store } from '@/store/records'
import type { PurchaseInvoiceDetail } from '@/store/stock/purchaseRecords'
import { invoiceDay } from './invoiceTexts'
import { openPhoto } from './openPhoto'

/** The head of a purchase: buyer, supplier and date, with the photo of the paper. */
export function InvoiceDocument({
  store,
  invoice,
}: Pick<PurchaseInvoiceDetail, 'invoice'> & { store: Store }) {
  // A falsy result leaves out the whole button, so `openPhoto` is only ever called with an address
  // that the image uses too.
  const photo = mediaUrl(invoice.invoice_image_url)
  return (
    <div className="grid gap-4">
      <Letterhead store={store} />
      <div className="flex flex-wrap items-start justify-between gap-4">
        <div className="grid min-w-0 flex-1 basis-56 gap-1">
          <p className="hidden font-bold print:block">Factura de compra {invoice.invoice_number}</p>
          <p>
            <span className="text-soft">Proveedor:</span>{' '}
            <b>{invoice.supplier_name || 'Sin proveedor'}</b>
          </p>
          <p>
            <span className="text-soft">Fecha:</span> {invoiceDay(invoice)}
          </p>
          {invoice.notes && (
            <p className="wrap-break-word whitespace-pre-line">
              <span className="block text-soft">Notas:</span>
              {invoice.notes}
            </p>
          )}
        </div>
        {photo && (
          <button type="button" className="grid gap-1 text-left" onClick={() => openPhoto(photo)}>
            <span className="text-note text-soft">Imagen adjunta</span>
            <img
              src={photo}
              alt="Imagen de la factura"
              className="h-28 max-w-48 rounded-field border border-line object-contain"
            />
          </button>
        )}
      </div>
    </div>
  )
}

/**
 * Takes the store from its caller but the user from the session, so the name in "Emitido por" is
 * that of whoever views the invoice now, not of whoever registered it.
 */
function Letterhead({ store }: { store: Store }) {
  const { user } = useAuth()
  // The initializer runs once, when the letterhead mounts, so later renders keep the same time of
  // issue.
  const [now] = useState(() => new Date())
  // The second argument is the first filled value of change time, logo path and id, so a store
  // without `updated_at` still passes one.
  const logo = mediaUrlVersioned(store.logo_url, store.updated_at || store.logo_url || store.id)
  return (
    <header className="purchase-invoice-header grid gap-2 border-b border-line pb-3">
      <div className="flex items-center gap-3">
        {logo && (
          <img src={logo} alt="Logo de la tienda" className="size-14 rounded-field object-cover" />
        )}
        <div className="min-w-0 text-note text-soft">
          <p className="text-section text-ink">{store.name || 'Mi Tienda'}</p>
          {store.address && <p className="whitespace-pre-line">{displayText(store.address)}</p>}
          {store.rif && <p>RIF: {store.rif}</p>}
          {store.phone && <p>Teléfono: {store.phone}</p>}
        </div>
      </div>
      <p className="text-right text-note text-faint">
        Emitido por: {user?.display_name || user?.username || 'Sistema'} • {formatDate(now)}{' '}
        {formatTime(now)}
      </p>
    </header>
  )
}
