/*
 * Shows pictures in a strip, with thumbnails below it and a viewer for the whole screen. The
 * strip's index is the one position that they share: a thumbnail moves it with `strip.show` and is
 * marked by it, and the viewer starts at it. Without pictures, an icon takes their place.
 */
import { Package } from 'lucide-react'
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { PictureStrip, usePictureStrip } from '@/ui/overlays/PictureStrip'
import { PictureViewer } from '@/ui/overlays/PictureViewer'

/** A product's pictures. A press shows them on the whole screen. */
export function ProductGallery({ name, pictures }: { name: string; pictures: readonly string[] }) {
  // Both hooks stand before the early return, as React needs the same hooks in each render, also
  // when a product gets its first picture later.
  const strip = usePictureStrip(pictures.length)
  // Holds only whether the viewer is open. Which picture it starts with comes from the strip.
  const [isViewing, setIsViewing] = useState(false)
  if (pictures.length === 0) {
    return (
      <div className="grid h-32 place-items-center bg-raised text-faint max-md:-mx-5 md:h-64 md:rounded-card">
        <Package aria-hidden className="size-10" />
      </div>
    )
  }
  // The addresses are the keys in both lists, so each should occur once. In the strip, the first
  // picture loads at once and the others lazily. A single picture gets no thumbnails.
  return (
    <div className="grid gap-2">
      <PictureStrip
        state={strip}
        pictures={pictures}
        className="h-[min(75vw,34dvh)] bg-raised max-md:-mx-5 max-md:[@media(height<45rem)]:h-[24dvh] md:h-[min(20rem,44dvh)] md:overflow-hidden md:rounded-card"
        renderPicture={(src, index) => (
          <button
            key={src}
            type="button"
            aria-label="Ver imagen completa"
            onClick={() => setIsViewing(true)}
          >
            <img
              src={src}
              alt={name}
              loading={index === 0 ? 'eager' : 'lazy'}
              className="size-full object-cover"
            />
          </button>
        )}
      />
      {pictures.length > 1 && (
        <div className="no-scrollbar flex gap-2 overflow-x-auto py-1 max-md:-mx-5 max-md:px-5">
          {pictures.map((src, index) => (
            <button
              key={src}
              type="button"
              aria-label={`Seleccionar imagen ${index + 1}`}
              onClick={() => strip.show(index)}
              className={cx(
                'size-14 shrink-0 overflow-hidden rounded-field border-2 transition-colors duration-150',
                index === strip.index ? 'border-accent' : 'border-transparent',
              )}
            >
              <img src={src} alt="" loading="lazy" className="size-full object-cover" />
            </button>
          ))}
        </div>
      )}
      <PictureViewer
        isOpen={isViewing}
        onClose={() => setIsViewing(false)}
        name={name}
        pictures={pictures}
        startAt={strip.index}
      />
    </div>
  )
}
