/*
 * Lists what can be quoted and passes the pressed product to onAdd. Typed text and scanned codes
 * both go through seek, so they filter the list in the same way. Products are first split into
 * their sizes, then filtered, and only then cut to the number shown.
 */
import { Plus } from 'lucide-react'
import { useEffect, useState } from 'react'
import { formatBs, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { searchIn } from '@/core/search'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { NoRows } from '@/ui/lists/Loaded'
import { watchScans } from '../scans/watchScans'
import { quotable } from './quoteLines'

/** How many products are drawn at once: a cheap phone is slow with long lists. */
const AT_ONCE = 30

/**
 * The name already includes the size when a product is quoted by size, so a search can find a
 * single size.
 */
const productSearch = searchIn(({ name, description, sku }: Product) => [name, description, sku])

export function QuoteCatalogue({
  products,
  bsPerUsd,
  onAdd,
}: {
  products: readonly Product[]
  bsPerUsd: number | null
  onAdd: (product: Product) => void
}) {
  // Search and length share one state, so that a new search always starts again at 30 rows, even
  // after the button has raised it to 60 or 90. The list's box has the search as its key: it is
  // mounted anew and starts at the top.
  const [{ search, shown }, setView] = useState({ search: '', shown: AT_ONCE })
  const seek = (text: string) => setView({ search: text, shown: AT_ONCE })
  // The effect returns what watchScans gives back, as its clean-up. It can run just once because
  // seek uses nothing but the state setter, which stays the same.
  useEffect(() => watchScans(seek), [])
  const found = products.flatMap(quotable).filter(productSearch(search))
  return (
    <div className="grid grid-cols-1 gap-3">
      <SearchField label="Buscar producto para cotizar..." value={search} onChange={seek} />
      <div key={search} className="h-[30dvh] overflow-y-auto md:h-[55dvh]">
        {found.length === 0 && <NoRows>Sin productos que coincidan con la búsqueda.</NoRows>}
        <ul aria-label="Productos" className="divide-y divide-line">
          {found.slice(0, shown).map((product) => (
            <li key={product.id} className="flex items-center gap-3 py-2 pr-1">
              <div className="min-w-0 flex-1 text-note text-soft">
                <p className="text-body font-semibold wrap-anywhere text-ink">{product.name}</p>
                {product.description && <p className="truncate">{product.description}</p>}
                <p>
                  {bsPerUsd !== null && (
                    <>
                      Bolívares{' '}
                      <b className="mr-2 text-ink">
                        {formatBs(toNumber(product.price_usdt) * bsPerUsd)}
                      </b>{' '}
                    </>
                  )}
                  USDT <b className="text-ink">{formatUsd(product.price_usdt)}</b>
                </p>
              </div>
              <IconButton
                label="Agregar a cotización"
                icon={<Plus />}
                onClick={() => onAdd(product)}
              />
            </li>
          ))}
        </ul>
        {found.length > shown && (
          <Button look="plain" isWide onClick={() => setView({ search, shown: shown + AT_ONCE })}>
            Ver más
          </Button>
        )}
      </div>
    </div>
  )
}
