/*
 * Manages a store's featured offers: a form to create them, a card with the QR code of the short
 * link, and a table to copy links and switch offers on or off. OffersCard reads the offers and the
 * products separately and passes them down. The QR card and the table wait for the offers, while
 * the products may arrive later, as they only supply names. Switching an offer refreshes the
 * queries under OFFERS, which brings the new state back into the table.
 */
import { useQuery } from '@tanstack/react-query'
import { RefreshCw } from 'lucide-react'
import { copyLink } from '@/core/links/clipboard'
import { storeUrl } from '@/core/links/links'
import { downloadQrForUrl } from '@/core/links/qr'
import { QrImage } from '@/core/links/QrImage'
import { useListAddress } from '@/core/links/useListAddress'
import { sameId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { offersQuery, switchOffer } from '@/store/orders/offers'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'
import { productQueries } from '@/store/products/productQueries'
import type { Product, Store } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand, Loaded } from '@/ui/lists/Loaded'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { OgtOfferForm } from './OgtOfferForm'

/**
 * Also the length above which the table gets pages at all: 20 offers stand in one list, 21 are
 * paged.
 */
const PAGE_SIZE = 20
const SMALL = { look: 'quiet', size: 'small' } as const

/**
 * Gives every copied link the same texts for refusal and for copying by hand, so that callers
 * choose only the success message.
 */
const copy = (link: string, copied: string) =>
  void copyLink(link, {
    copied,
    refused: 'No se pudo generar/copiar el link',
    byHand: 'Copia este link:',
  })
const copyShortLink = (shortUrl: string) => copy(shortUrl, 'Short link copiado')

export function OffersCard({ store }: { store: Store }) {
  const read = useQuery(offersQuery(store.id))
  // Isn't waited for below: until it is loaded, the table shows product ids in place of names.
  const products = useQuery(productQueries.light(store.id))
  return (
    <TitledCard
      title="Ofertas Gran Tarvo"
      note="Crea y gestiona ofertas destacadas para tu tienda. Puedes copiar un short link para compartir la oferta."
      beside={
        <Button
          {...SMALL}
          icon={<RefreshCw />}
          isBusy={read.isFetching}
          onClick={() => void read.refetch()}
        >
          Actualizar
        </Button>
      }
    >
      <div className="grid grid-cols-1 gap-6 @3xl:grid-cols-[20rem_minmax(0,1fr)]">
        <OgtOfferForm storeId={store.id} products={products} />
        <div className="grid grid-cols-1 content-start gap-3">
          <Loaded
            read={read}
            failure="No se pudieron cargar las ofertas."
            skeleton={<QuietLine>Cargando ofertas...</QuietLine>}
          >
            {({ offers, shortUrl }) => (
              <>
                <OgtOffersQrCard slug={store.slug} shortUrl={shortUrl} />
                <OgtOffersTable {...{ store, offers, shortUrl }} products={products.data} />
              </>
            )}
          </Loaded>
        </div>
      </div>
    </TitledCard>
  )
}

/**
 * The short link may not exist yet. The empty default then disables both buttons, leaves the QR
 * image out and shows a line saying when the link will come.
 */
function OgtOffersQrCard({ slug, shortUrl = '' }: { slug: string; shortUrl?: string }) {
  return (
    <div className="flex flex-wrap items-center justify-center gap-4 rounded-field bg-raised p-4">
      <div className="grid grow basis-60 gap-2">
        <h4 className="font-bold">QR único de ofertas (shortlink estable)</h4>
        <p className="text-note wrap-anywhere text-soft">
          {shortUrl || 'Se generará al crear la primera oferta'}
        </p>
        <div className="flex flex-wrap gap-2">
          <Button
            {...SMALL}
            disabled={!shortUrl}
            onClick={() => void downloadQrForUrl(shortUrl, `oferta-${slug || 'store'}-qr.png`)}
          >
            Descargar QR
          </Button>
          <Button {...SMALL} disabled={!shortUrl} onClick={() => copyShortLink(shortUrl)}>
            Copiar link
          </Button>
        </div>
      </div>
      {shortUrl && (
        <QrImage text={shortUrl} label="QR de oferta" size={128} meanwhile="Generando QR..." />
      )}
    </div>
  )
}

function OgtOffersTable({
  store,
  offers,
  shortUrl,
  products,
}: {
  store: Store
  offers: OgtOffer[]
  shortUrl?: string
  products?: Product[]
}) {
  // Called even when the list is short, since a hook has to run on each render; its result is used
  // only above PAGE_SIZE.
  const list = useListAddress('offers', { limit: PAGE_SIZE })
  const toggle = useWrite({
    // Sends the opposite of the state in the row that was clicked.
    send: (offer: OgtOffer) => switchOffer(offer, !offer.is_active),
    // Ties each write to its offer, so that isRunningFor marks only the button of that row as
    // busy.
    rowOf: ({ id }) => id,
    refreshes: [OFFERS],
    failure: 'No se pudo actualizar la oferta',
  })
  // The short link is shared by all the offers, so each row copies the same one. Without it, the
  // row gets the store's address with its own offer_id, encoded because it goes into a query
  // string: "a b" becomes a%20b.
  const copyLinkOf = ({ id }: OgtOffer) =>
    shortUrl
      ? copyShortLink(shortUrl)
      : copy(`${storeUrl(store.slug)}?offer_id=${encodeURIComponent(id)}`, 'Link copiado')
  // Built inside the component because the cells need the products, the short link and the running
  // write.
  const columns: Column<OgtOffer>[] = [
    { title: 'Título', cell: ({ title }) => title || '-' },
    {
      title: 'Producto',
      // Falls back from the name to the bare id, which also covers a product that isn't in the
      // list, and then to a dash.
      cell: ({ product_id }) =>
        products?.find(({ id }) => sameId(id, product_id))?.name || product_id || '-',
    },
    {
      title: 'Estado',
      isMain: true,
      // Running offers come first.
      sortBy: ({ is_active }) => (is_active ? 0 : 1),
      cell: ({ is_active }) => (
        <Badge tone={is_active ? 'good' : 'neutral'}>{is_active ? 'Activa' : 'Inactiva'}</Badge>
      ),
    },
    {
      title: 'Acciones',
      // The label names what a click will do, while the badge in the column before it shows the
      // present state.
      cell: (offer) => (
        <div className="mt-1 flex flex-wrap gap-2 whitespace-nowrap @max-lg:w-[calc(100cqw-2rem)]">
          <Button {...SMALL} onClick={() => copyLinkOf(offer)}>
            Copiar link
          </Button>
          <Button
            {...SMALL}
            isBusy={toggle.isRunningFor(offer.id)}
            onClick={() => void toggle.run(offer)}
          >
            {offer.is_active ? 'Desactivar' : 'Activar'}
          </Button>
        </div>
      ),
    },
  ]
  return (
    <>
      <div className="mt-1 flex items-baseline justify-between gap-3">
        <h4 className="font-bold">Ofertas actuales</h4>
        <span className="text-note text-faint">{offers.length} oferta(s)</span>
      </div>
      <DataTable
        isShort
        label="Ofertas actuales"
        read={atHand(offers)}
        // A long list has pages: offers can't be deleted, and an old one may still be running.
        list={offers.length > PAGE_SIZE ? list : undefined}
        columns={columns}
        keyOf={({ id }) => id}
        empty={<QuietLine>No hay ofertas aún.</QuietLine>}
      />
    </>
  )
}
