/*
 * Finds the store by the slug in the address, then reads the invoice by that store's id and the
 * number in the address. The frame with the toolbar and the heading appears as soon as the store
 * is known, and the card holds a message until the invoice arrives. From then on `InvoiceBody`
 * lays out the sections and picks the exchange rate for the totals. Repeated reads keep the
 * order's state current while the page stays open.
 */
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { useParams } from 'react-router'
import { SignInLink } from '@/accounts/SignInLink'
import { SellerContact } from '@/chat/SellerContact'
import { formatInvoiceNumber, formatMoment } from '@/core/format'
import { SupportLink } from '@/core/links/SupportLink'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery } from '@/core/money/fiat'
import { statusOf } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { useOnScreen } from '@/core/screens/news'
import { StoreGone } from '@/core/screens/StoreGone'
import { useAuth } from '@/core/session/session'
import { useRaffleQueryGuard } from '@/raffles/raffleQueryGuard'
import { bsRateOf } from '@/store/orders/bsRate'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Invoice } from '@/store/orders/orderRecords'
import { parseColorTag } from '@/store/products/colorNames'
import type { Store } from '@/store/records'
import { useStoreBySlug } from '@/store/storeBySlug'
import { isGarageSale } from '@/store/storeTraits'
import { Card } from '@/ui/Card'
import { CustomerDetails } from './CustomerDetails'
import { InvoiceLines } from './InvoiceLines'
import { InvoiceTotals } from './InvoiceTotals'
import { printInvoice } from './printInvoice'
import { deliveryAddress } from './sheet/deliveryAddress'
import { DeliveryPhotos, DeliveryPlace } from './sheet/DeliveryDetails'
import { InvoiceToolbar } from './sheet/InvoiceToolbar'
import { OrderState } from './sheet/OrderState'

/** The public page of one invoice, on the screen and on paper. */
export function InvoicePage() {
  // All the hooks of this component stand above the first early return, because React needs the
  // same hooks in the same order on each render.
  useRaffleQueryGuard()
  const { user } = useAuth()
  const { slug = '', invoiceNumber = '' } = useParams()
  const catalogue = useStoreBySlug(slug)
  const store = catalogue.data?.store
  // `store?.id` is undefined until the catalogue has been read, so the query is first built
  // without an id and built again once it is known.
  const reading = useQuery({
    ...orderQueries.invoice(store?.id, invoiceNumber),
    // Guests get no messages about their order, so the page reads it again by itself.
    refetchInterval: pollEvery(30_000),
  })
  useRefetchOnNews(reading)
  // A repeated read that fails leaves the earlier data in place. The error texts below are
  // therefore seen only while there is no invoice to show.
  const invoice = reading.data
  // Uses the number as it stands in the address, not the formatted one, and names the invoice only
  // once it has been read.
  useOnScreen(invoice ? `${slug}/${invoiceNumber}` : '')
  // The link may have been opened in a chat's own browser, where the buyer isn't signed in.
  const needsSignIn = !user && [401, 403].includes(statusOf(reading.error) ?? 0)
  // Taken from the address rather than the record, so the heading has its number even while the
  // invoice is loading or has failed to load.
  const shownNumber = formatInvoiceNumber(invoiceNumber)

  // Comes before the check for a missing store, which would otherwise show an error during the
  // first read.
  if (catalogue.isPending) return <Message>Cargando tienda...</Message>
  // A 404 wins over data from an earlier read, so a store that disappears while the page is open
  // replaces the invoice.
  if (statusOf(catalogue.error) === 404) return <StoreGone />
  // Other failures end here only if no store was read before; below this line `store` is defined.
  if (!store) return <Message>Error al cargar la tienda.</Message>
  // `onPrint` stays undefined until there is an invoice. The printed title prefers the store name
  // kept on the invoice to the store's present one.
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
      <Card className="@container grid min-w-0 gap-5 sm:p-6 print:border-0 print:p-0">
        <header>
          <h1 className="text-title wrap-anywhere">
            {store.name && `${store.name} – `}Factura #{shownNumber}
          </h1>
          {invoice && <p className="text-soft">Emitida el {formatMoment(invoice.created_at)}</p>}
        </header>
        {invoice ? (
          <InvoiceBody {...{ invoice, shownNumber, store }} />
        ) : (
          <>
            <Message>
              {reading.isLoading
                ? 'Cargando factura...'
                : reading.isError
                  ? 'Error al cargar la factura.'
                  : 'Factura no encontrada.'}
            </Message>
            {needsSignIn && <SignInLink />}
          </>
        )}
      </Card>
    </div>
  )
}

/**
 * The `status` role lets screen readers announce a text when it changes, such as from loading to
 * failed.
 */
const Message = ({ children }: { children: ReactNode }) => (
  <p role="status" className="py-16 text-center text-soft">
    {children}
  </p>
)

/**
 * Mounted only when there is an invoice, so the parts below need no check for a missing one, and
 * this component asks for the exchange rate no earlier.
 */
function InvoiceBody({
  invoice,
  shownNumber,
  store,
}: {
  invoice: Invoice
  shownNumber: string
  store: Store
}) {
  // `fiat` is undefined until the rate is read. The totals then use the invoice's own rate, or the
  // default passed to `bsRateOf`.
  const { data: fiat } = useQuery(fiatQuery)
  const address = deliveryAddress(invoice)
  // A garage sale shows the seller's contact details only while the order is pending; with any
  // other status it gets the same `OrderState` as other stores.
  return (
    <>
      {invoice.status === 'pending' && isGarageSale(store) ? (
        <NeighbourSale seller={store} />
      ) : (
        <OrderState invoice={invoice} slug={store.slug} />
      )}
      <CustomerDetails invoice={invoice} />
      {address && <DeliveryPlace {...{ address, shownNumber }} storeName={store.name} />}
      <InvoiceLines invoice={invoice} currency="USD" parseModifierColorFromName={parseColorTag} />
      <DeliveryPhotos invoice={invoice} />
      <InvoiceTotals
        invoice={invoice}
        // The invoice's own rate stands in until today's is read.
        bsPerUsd={bcvRateOf(fiat) ?? bsRateOf(invoice, DEFAULT_BS_PER_USD)}
      />
    </>
  )
}

/** Says how to reach the seller of a garage sale, who has no way to accept an order here. */
const NeighbourSale = ({
  seller: { name, location, contact_phone, contact_email },
}: {
  seller: Store
}) => (
  <div className="grid gap-2 print:hidden">
    <p className="font-semibold">Quien vende ya recibió tu pedido. Acuerden la entrega.</p>
    <SellerContact
      name={name}
      place={location?.label}
      phone={contact_phone}
      email={contact_email}
    />
    <p className="text-note text-soft">
      ¿No responde? <SupportLink />
    </p>
  </div>
)
