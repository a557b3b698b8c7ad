/*
 * Shows a row of products that scrolls sideways, each card leading to the store that sells it. The
 * products come from a query; until it has brought at least one, the whole section is absent,
 * heading included, and an error is only logged. From the md width up, two arrow buttons scroll
 * the row through its ref; below that they are hidden and the row is swiped, with cards snapping
 * to its start.
 */
import { useQuery } from '@tanstack/react-query'
import { Store } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Link } from 'react-router'
import { formatUsd } from '@/core/format'
import { mediaUrl, mediaUrlVersioned } from '@/core/links/media'
import { paths } from '@/core/links/paths'
import { logFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { IconButton } from '@/ui/IconButton'
import { LOGO } from '../pages/Brand'
import { formatQuantity } from '../pages/formatQuantity'
import { publicQueries } from '../queries'
import type { PublicProductSummary } from '../records'
import { LandingSection } from './LandingSection'
import { gently } from './useFirstViewLinks'

/**
 * Pixels per press of an arrow. With Tailwind's default spacing and a 16px root a card is 280 wide
 * and the gap 24, so a press moves slightly more than one card.
 */
const STEP = 340

function PictureOrLogo({ src, className }: { src?: string | null; className: string }) {
  // Set once the browser can't load src, which swaps in the logo. If the logo fails as well,
  // setting true again changes nothing, so the error handler can't cause a loop of renders.
  const [hasFailed, setHasFailed] = useState(false)
  return (
    <img
      src={src && !hasFailed ? src : LOGO}
      alt=""
      loading="lazy"
      onError={() => setHasFailed(true)}
      className={className}
    />
  )
}

/**
 * The whole card is a single link to the store, not to the product. A price that isn't above zero
 * is left out, so a product priced only in Fuegos shows no USD part.
 */
function ProductCard({ product }: { product: PublicProductSummary }) {
  // Without an image_url the card shows the Store icon; a picture that exists but fails to load
  // becomes the logo instead.
  const { id, name, description, image_url, price_fires, price_usdt } = product
  return (
    <Link
      to={paths.store(product.store_slug)}
      className="flex w-70 shrink-0 snap-start flex-col overflow-hidden rounded-card border border-line bg-panel -outline-offset-2 transition-colors hover:border-faint"
    >
      <div className="grid h-44 place-items-center bg-raised">
        {image_url ? (
          <PictureOrLogo
            src={mediaUrlVersioned(image_url, id)}
            className="h-44 w-full object-cover"
          />
        ) : (
          <Store className="size-12 text-faint" />
        )}
      </div>
      <div className="flex flex-1 flex-col gap-1 p-4">
        <p className="mb-1 flex items-center gap-2 text-note text-soft">
          <PictureOrLogo
            src={mediaUrl(product.store_logo_url)}
            className="size-8 rounded-full object-cover"
          />
          <span className="truncate">{product.store_name}</span>
        </p>
        <h3 className="truncate text-section">{name}</h3>
        <p className="line-clamp-2 text-note text-soft">{description}</p>
        <p className="mt-auto pt-2 text-soft">
          {toNumber(price_fires) > 0 && (
            <strong className="text-fire">🔥 {formatQuantity(price_fires)} Fuegos </strong>
          )}
          {toNumber(price_usdt) > 0 && `(${formatUsd(price_usdt)} USD)`}
        </p>
      </div>
    </Link>
  )
}

export function ProductCarousel() {
  const row = useRef<HTMLDivElement>(null)
  const { data: products, error } = useQuery(publicQueries.randomProducts)
  useEffect(() => {
    if (error) logFailure('Error cargando productos:', error)
  }, [error])
  // Covers both a read that has no data yet and an empty list.
  if (!products?.length) return null

  // A negative distance scrolls back, a positive one forward. The motion preference is read again
  // at each press.
  const slide = (left: number) => row.current?.scrollBy({ left, behavior: gently() })
  return (
    <LandingSection
      title="Descubre el Mercado de TarvoQOR"
      subtitle="Compra a emprendedores locales con Fuegos o Coins."
    >
      <div className="flex items-center gap-3">
        <span className="max-md:hidden">
          <IconButton label="Anterior" icon="←" onClick={() => slide(-STEP)} />
        </span>
        <div
          ref={row}
          className="no-scrollbar flex min-w-0 flex-1 scroll-px-4 gap-6 overflow-x-auto max-md:-mx-4 max-md:snap-x max-md:px-4"
        >
          {products.map((product) => (
            <ProductCard key={product.id} product={product} />
          ))}
        </div>
        <span className="max-md:hidden">
          <IconButton label="Siguiente" icon="→" onClick={() => slide(STEP)} />
        </span>
      </div>
    </LandingSection>
  )
}
