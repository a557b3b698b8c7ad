/*
 * Draws the cargo side of a transport card: the driver's proof photos as thumbnails that open in a
 * new tab, and the list of ordered goods. Both parts only render what they are given and hold no
 * state.
 */
import { ImageOff } from 'lucide-react'
import { mediaUrl } from '@/core/links/media'
import { safeHref } from '@/core/links/sitePaths'
import type { WireNumber } from '@/core/wire'
import { Photo } from '@/ui/Photo'
import type { TransportRequest } from '../records'

/** The driver's photos of collecting and of delivering an order. */
export function TripPhotos({ request }: { request: TransportRequest }) {
  const photos = [
    { caption: 'Recogida', title: 'Foto de recogida', path: request.pickup_photo_url },
    { caption: 'Entrega', title: 'Foto de entrega', path: request.delivery_photo_url },
  ]
  // With neither photo there is no child, and `empty:hidden` then takes the row out of the layout,
  // so it leaves no gap.
  return (
    <div className="flex gap-3 empty:hidden">
      {photos.map(({ caption, title, path }) => {
        // A photo without a usable address gives a falsy `href`, and the whole link is left out.
        const href = safeHref(mediaUrl(path))
        return (
          href && (
            <a
              key={caption}
              {...{ href, title }}
              target="_blank"
              rel="noreferrer"
              className="grid gap-1 text-center text-note text-soft"
            >
              <Photo sources={[href]} sign={<ImageOff />} className="size-16 rounded-field" />
              {caption}
            </a>
          )
        )
      })}
    </div>
  )
}

/**
 * Keyed by index because two lines may have the same name, which would make duplicate keys.
 */
export const OrderLines = ({ lines }: { lines: { name: string; quantity: WireNumber }[] }) => (
  <ul className="grid gap-1">
    {lines.map(({ name, quantity }, index) => (
      <li key={index} className="flex justify-between gap-3">
        <span className="min-w-0 wrap-anywhere">{name}</span>
        <span className="font-semibold text-soft">x{quantity}</span>
      </li>
    ))}
  </ul>
)
