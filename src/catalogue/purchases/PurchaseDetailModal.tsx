/*
 * Loads one purchase while its dialog is open and shows its document, totals, payments and items.
 * The query's data goes through `Loaded` to those parts, and all of them lie in one sheet, which
 * is also what gets printed. A failed first load closes the dialog, whereas a failed refresh
 * leaves the earlier data in view. An answer without an invoice id gets a notice in place of the
 * document, and no payments section.
 */
import { useQuery } from '@tanstack/react-query'
import { Printer } from 'lucide-react'
import { useEffect, useEffectEvent, useRef } from 'react'
import { printPage } from '@/core/files/printPage'
import { formatAmount, formatUsd } from '@/core/format'
import { showFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import type { DashboardTabProps } from '@/store/dashboard'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { PurchaseInvoiceDetail } from '@/store/stock/purchaseRecords'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { FigureCard } from '@/ui/FigureCard'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { Menu } from '@/ui/overlays/Menu'
import { InvoiceDocument } from './InvoiceDocument'
import { debtColour } from './invoiceTexts'
import { PurchasedItems } from './PurchasedItems'
import { PurchasePayments } from './PurchasePayments'

/**
 * The label is only shown in the menu; `paper` and `bodyClass` go to `printPage` as they are.
 */
const FORMATS = [
  { label: 'Ticket 80mm (rápido)', paper: 'ticket', bodyClass: 'print-invoice' },
  { label: 'Carta / A4 (detallado)', paper: 'a4', bodyClass: 'print-purchase-invoice-a4' },
] as const

/**
 * What remains in `control` after the dashboard and the id are taken out is handed on to `Dialog`,
 * so those two must stay named here.
 */
export function PurchaseDetailModal({
  dashboard: { store, access, vesPerUsdt },
  invoiceId,
  ...control
}: DashboardTabProps & DialogControl & { invoiceId: WireId }) {
  // While the dialog is closed the query is disabled, so a mounted but closed dialog requests
  // nothing by itself.
  const detail = useQuery({
    ...purchaseQueries.detail(store.id, invoiceId),
    enabled: control.isOpen,
  })
  // As an effect event it reads the latest `detail.data` and `onClose` without being a dependency
  // of the effect. As dependencies, they could make the effect run again and report the same error
  // twice.
  const sayFailure = useEffectEvent((error: Error) => {
    // With data at hand only the refresh failed, so the dialog stays open; without data there is
    // nothing to show, and it closes after the message.
    if (detail.data) return showFailure(error, 'No se pudo refrescar la factura de compra')
    showFailure(error, 'No se pudo cargar la factura de compra')
    control.onClose()
  })
  // An earlier error counts as none while a new attempt runs. The change to null and back lets the
  // effect report the next failure too, even if it is the same error object.
  const failure = detail.isFetching ? null : detail.error
  useEffect(() => {
    if (failure) sayFailure(failure)
  }, [failure])

  // Undefined until the invoice has loaded, which leaves out the dialog's note.
  const number = detail.data?.invoice.invoice_number
  const sheet = useRef<HTMLDivElement>(null)
  // The sheet is read when a format is picked, as the ref is still null during the first render.
  const printPurchaseInvoice = ({ paper, bodyClass }: (typeof FORMATS)[number]) =>
    printPage({ title: `Factura de compra ${number ?? ''}`, paper, bodyClass, only: sheet.current })

  return (
    <Dialog
      {...control}
      title="Detalle de factura de compra"
      note={number && `Nº factura: ${number}`}
      width="full"
    >
      <Loaded read={detail} skeleton={<NoRows>Cargando factura...</NoRows>}>
        {({ invoice, items }) => (
          <div ref={sheet} className="purchase-invoice-print-root grid grid-cols-1 gap-5">
            <div className="z-1 justify-self-end sm:-mb-14 print:hidden">
              <Menu
                title="Selecciona formato de impresión:"
                trigger={
                  <Button look="quiet" size="small" icon={<Printer />}>
                    Descargar / PDF
                  </Button>
                }
                items={FORMATS.map((format) => ({
                  label: format.label,
                  onSelect: () => printPurchaseInvoice(format),
                }))}
              />
            </div>
            {invoice.id ? (
              <InvoiceDocument store={store} invoice={invoice} />
            ) : (
              <Notice tone="bad">No se pudo cargar la información de la factura.</Notice>
            )}
            <Totals invoice={invoice} vesPerUsdt={vesPerUsdt} />
            {invoice.id && (
              <PurchasePayments
                storeId={store.id}
                invoiceId={invoiceId}
                owed={toNumber(invoice.outstanding_usdt)}
                mayAdd={access.canManageInventory}
              />
            )}
            <PurchasedItems items={items} vesPerUsdt={vesPerUsdt} />
          </div>
        )}
      </Loaded>
    </Dialog>
  )
}

/**
 * Converts at the dashboard's rate, not at one kept with the invoice: a total of 100 at a rate of
 * 40 gives 4000 Bs. Without a rate the note is left out.
 */
function Totals({
  invoice,
  vesPerUsdt,
}: Pick<PurchaseInvoiceDetail, 'invoice'> & { vesPerUsdt: number | null }) {
  const total = toNumber(invoice.total_cost_usdt)
  // The debt is read from the invoice rather than worked out from total and paid; the same number
  // sets the text and the colour.
  const owed = toNumber(invoice.outstanding_usdt)
  const inBolivars =
    vesPerUsdt &&
    `Total Bs: ${formatAmount(total * vesPerUsdt)} (tasa ${formatAmount(vesPerUsdt)} Bs/USD)`
  return (
    <FigureCard
      figures={[
        { label: 'Total USD:', value: formatUsd(total), note: inBolivars },
        { label: 'Pagado:', value: formatUsd(invoice.paid_usdt) },
        { label: 'Por pagar:', value: formatUsd(owed), colour: debtColour(owed) },
      ]}
    />
  )
}
