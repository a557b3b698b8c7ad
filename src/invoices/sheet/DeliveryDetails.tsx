/*
 * Shows where an order is to be delivered and the photos that record its pickup and delivery. The
 * two parts are independent: the first works from an address prepared by the caller and can open
 * or share it, the second takes its photo addresses straight from the invoice. The address is
 * printed without its buttons.
 */
import { Map, Share2 } from 'lucide-react'
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import type { Invoice } from '@/store/orders/orderRecords'
import { openMapWithAutoClose } from '@/transport/openMap'
import { Button } from '@/ui/Button'
import { type DeliveryAddress, shareAddress } from './deliveryAddress'

/**
 * The caller leaves this out when there is no address, so `address` is required here.
 */
export function DeliveryPlace({
  address,
  shownNumber,
  storeName,
}: {
  address: DeliveryAddress
  /**
   * Not drawn here; it only goes into the shared message, like the store's name.
   */
  shownNumber: string
  storeName: string | undefined
}) {
  // `isLink` decides only how the text is drawn: as a link to `mapUrl`, or as plain text that
  // keeps its line breaks. The map button opens `mapUrl` in both cases.
  const { text, isLink, mapUrl } = address
  return (
    <section className="flex flex-wrap items-center gap-3 rounded-field border border-line bg-raised p-4 print:border-0 print:p-0">
      <div className="min-w-0 flex-1 basis-60">
        <h2 className="text-note font-medium text-soft">Dirección / link de entrega</h2>
        {isLink ? (
          <a
            href={mapUrl}
            target="_blank"
            rel="noopener noreferrer"
            className="wrap-anywhere text-accent underline"
          >
            {text}
          </a>
        ) : (
          <p className="wrap-anywhere whitespace-pre-line">{text}</p>
        )}
      </div>
      <div className="flex gap-2 print:hidden">
        <Button
          look="quiet"
          size="small"
          icon={<Map />}
          onClick={() => openMapWithAutoClose(mapUrl)}
        >
          Abrir mapa
        </Button>
        <Button
          look="quiet"
          size="small"
          icon={<Share2 />}
          onClick={() => void shareAddress(address, shownNumber, storeName)}
        >
          Compartir
        </Button>
      </div>
    </section>
  )
}

/** The driver's photos. They aren't printed. */
export function DeliveryPhotos({ invoice }: { invoice: Invoice }) {
  // `title` is the caption, while `name` is both the image's alternative text and the React key,
  // so the names must differ.
  const photos = [
    { title: 'Recogida (Pickup)', name: 'Recogida', url: invoice.pickup_photo_url },
    { title: 'Entrega (Delivery)', name: 'Entrega', url: invoice.delivery_photo_url },
  ].flatMap((photo) => {
    // The result goes into both the link and the image, so a photo whose address yields nothing
    // here is dropped. With only a pickup photo, the list has one entry.
    const href = safeHref(mediaUrl(photo.url))
    return href ? [{ ...photo, href }] : []
  })
  // Without this, an order with no photos would show a heading over an empty grid.
  if (photos.length === 0) return null
  return (
    <section className="grid gap-3 print:hidden">
      <h2 className="text-section">Evidencia de entrega</h2>
      <div className="grid max-w-md grid-cols-2 gap-3">
        {photos.map(({ title, name, href }) => (
          <figure key={name} className="grid content-start gap-1">
            <a href={href} target="_blank" rel="noopener noreferrer">
              <img
                src={href}
                alt={name}
                loading="lazy"
                className="aspect-4/3 w-full rounded-field bg-raised object-cover"
              />
            </a>
            <figcaption className="text-note text-soft">{title}</figcaption>
          </figure>
        ))}
      </div>
    </section>
  )
}
