/*
 * Finds a store by the slug in the address, then reads one of its invoices by number and shows it
 * as a card that can be printed. InvoicePage settles the store first and returns early while it is
 * missing. Once there is a store, the toolbar and the heading appear, and the card holds either a
 * message or InvoiceBody. InvoiceBody needs a loaded invoice and adds the exchange rate for the
 * totals.
 */
import { useQuery } from '@tanstack/react-query'
import { type ReactNode, Suspense } from 'react'
import { Navigate, useParams } from 'react-router'
import { parseColorTag } from '@/core/colorNames'
import { statusOf } from '@/core/failures'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery } from '@/core/fiat'
import { formatDate, formatInvoiceNumber, formatTime } from '@/core/format'
import { lazyPart } from '@/core/lazyPart'
import { paths } from '@/core/paths'
import { useRaffleQueryGuard } from '@/core/raffleQueryGuard'
import { useStoreBySlug } from '@/store/storeBySlug'
import { Card } from '@/ui/Card'
import { CustomerDetails } from './invoice/CustomerDetails'
import { deliveryAddress } from './invoice/deliveryAddress'
import { DeliveryPhotos, DeliveryPlace } from './invoice/DeliveryDetails'
import { InvoiceToolbar } from './invoice/InvoiceToolbar'
import { InvoiceTotals } from './invoice/InvoiceTotals'
import { invoiceQuery } from './invoice/queries'
import type { Invoice } from '@/store/orderRecords'
import { printInvoice } from '@/store/printInvoice'

/**
 * One loader for both the lazy component and the early call below, so the rows' module is fetched
 * once.
 */
const loadRows = () => import('./InvoiceItemRows').then((m) => m.InvoiceItemRows)
const InvoiceItemRows = lazyPart(loadRows)
// Comes while the invoice is read; a failure shows when the rows are drawn.
loadRows().catch(() => undefined)

/** The public page of one invoice, on the screen and on paper. */
export function InvoicePage() {
  useRaffleQueryGuard()
  const { slug = '', invoiceNumber = '' } = useParams()
  const catalogue = useStoreBySlug(slug)
  const store = catalogue.data?.store
  // Depends on the query before it: the store's id is undefined until the catalogue has answered.
  // The hook is still called at each render, because the early returns below must not change the
  // order of hooks.
  const reading = useQuery(invoiceQuery(store?.id, invoiceNumber))
  const invoice = reading.data
  const shownNumber = formatInvoiceNumber(invoiceNumber)

  // The order of these three checks matters. While the catalogue is pending there is no store
  // either, so checking for the store first would show an error during normal loading.
  if (catalogue.isPending) return <Message>Cargando tienda...</Message>
  // Only an unknown store leads to the lobby, and replace keeps the dead address out of the
  // history, so the back button doesn't return to it.
  if (statusOf(catalogue.error) === 404) return <Navigate replace to={paths.lobby} />
  // Reached after other failures. If store data is at hand despite such an error, the page is
  // shown with it.
  if (!store) return <Message>Error al cargar la tienda.</Message>
  // The store is enough for the frame, so the toolbar doesn't wait for the invoice. Printing is
  // offered only once the invoice is there, under the store name on the invoice or, if that is
  // empty, the current one.
  return (
    <div className="mx-auto grid max-w-4xl gap-3">
      <InvoiceToolbar
        slug={slug}
        location={store.location}
        onPrint={
          invoice
            ? () => printInvoice(invoice.store_name || store.name, shownNumber, { paper: 'a4' })
            : undefined
        }
      />
      <Card className="grid min-w-0 gap-5 sm:p-6 print:border-0 print:p-0">
        <header>
          <h1 className="text-title wrap-anywhere">
            {store.name && `${store.name} – `}Factura #{shownNumber}
          </h1>
          {invoice && <p className="text-soft">Emitida el {issueDate(invoice)}</p>}
        </header>
        {invoice ? (
          <InvoiceBody {...{ invoice, shownNumber }} storeName={store.name} />
        ) : (
          <Message>
            {reading.isLoading
              ? 'Cargando factura...'
              : reading.isError
                ? 'Error al cargar la factura.'
                : 'Factura no encontrada.'}
          </Message>
        )}
      </Card>
    </div>
  )
}

/**
 * Empty parts are dropped before joining, so a missing time leaves no trailing comma. If both are
 * empty, the joined text is empty too and a dash is shown.
 */
const issueDate = ({ created_at }: Invoice) =>
  [formatDate(created_at), formatTime(created_at)].filter(Boolean).join(', ') || '-'

/**
 * Serves as the whole page while there is no store and as the content of the card while there is
 * no invoice. The status role lets screen readers announce the change.
 */
const Message = ({ children }: { children: ReactNode }) => (
  <p role="status" className="py-16 text-center text-soft">
    {children}
  </p>
)

function InvoiceBody({
  invoice,
  shownNumber,
  storeName,
}: {
  invoice: Invoice
  shownNumber: string
  storeName: string | undefined
}) {
  // The invoice doesn't wait for this rate: until it is read, or if it can't be, the totals are
  // given DEFAULT_BS_PER_USD.
  const { data: fiat } = useQuery(fiatQuery)
  // Without an address the block for the delivery place is left out.
  const address = deliveryAddress(invoice)
  return (
    <>
      <CustomerDetails invoice={invoice} />
      {address && <DeliveryPlace {...{ address, shownNumber, storeName }} />}
      <table className="w-full">
        <thead className="text-note text-soft">
          <tr>
            <th className="py-2 pr-2 text-left font-medium">Producto</th>
            <th className="px-1.5 py-2 text-right font-medium">Cant.</th>
            <th className="px-1.5 py-2 text-right font-medium">P. unit USD</th>
            <th className="py-2 pl-1.5 text-right font-medium">Total USD</th>
          </tr>
        </thead>
        <tbody>
          <Suspense fallback={<LoadingRow />}>
            <InvoiceItemRows
              orderId={invoice.id}
              items={invoice.items}
              parseModifierColorFromName={parseColorTag}
            />
          </Suspense>
        </tbody>
      </table>
      <DeliveryPhotos invoice={invoice} />
      <InvoiceTotals {...{ invoice }} bsPerUsd={bcvRateOf(fiat) ?? DEFAULT_BS_PER_USD} />
    </>
  )
}

/**
 * A row with one cell across all four columns, because the fallback is drawn inside the table
 * body.
 */
const LoadingRow = () => (
  <tr>
    <td colSpan={4} className="py-6 text-center text-soft">
      Cargando documentos...
    </td>
  </tr>
)
