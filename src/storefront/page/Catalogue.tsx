import { Search, SearchX, X } from 'lucide-react'
import { startTransition, useRef, useState } from 'react'
import { isKeyboardUp } from '@/core/device/isKeyboardUp'
import { useDragScroll } from '@/core/screens/useDragScroll'
import type { StoreCatalogue } from '@/store/storeBySlug'
import { Button } from '@/ui/Button'
import { ChipRow } from '@/ui/ChipRow'
import { EmptyState } from '@/ui/EmptyState'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { EVERYTHING, findProducts } from './catalogue'
import { ProductGrid, type ProductGridProps } from './ProductGrid'

type CatalogueProps = Pick<StoreCatalogue, 'categories' | 'products'> &
  Omit<ProductGridProps, 'products'>

const NOTHING_CHOSEN = { search: '', category: EVERYTHING }

/** Everything that the store sells, by category or by search. */
export function Catalogue({ categories, products, ...grid }: CatalogueProps) {
  const [{ search, category }, setChosen] = useState(NOTHING_CHOSEN)
  const [shown, setShown] = useState({ ...NOTHING_CHOSEN, round: 0 })
  const top = useRef<HTMLDivElement>(null)
  const dragScroll = useDragScroll()
  const found = findProducts(products, shown.search, shown.category)

  const choose = (next: typeof NOTHING_CHOSEN) => {
    setChosen(next)
    const isScrolled = top.current!.getBoundingClientRect().y < 0
    if (isScrolled || isKeyboardUp()) top.current!.scrollIntoView()
    // A scrolled list begins anew: the same grid keeps its position.
    if (isScrolled) setShown({ ...next, round: shown.round + 1 })
    // The typed letter or the pressed chip shows at once, and the products right after.
    else startTransition(() => setShown({ ...next, round: shown.round }))
  }
  const find = (text: string) => choose({ search: text, category })

  return (
    // Tall enough for the bar to stay at the top, even if little is found.
    <section
      aria-label="Catálogo"
      className="min-h-[calc(100dvh-var(--bar-top)-var(--bar-bottom))] pt-2"
    >
      <div ref={top} className="scroll-mt-(--bar-top)" />
      <div className="sticky top-(--bar-top) z-10 -mx-4 grid gap-2 bg-base px-4 py-2 lg:-mx-6 lg:grid-cols-[20rem_minmax(0,1fr)] lg:items-center lg:gap-6 lg:px-6 low:static">
        <TextField
          label="Buscar en esta tienda"
          isLabelHidden
          placeholder="     Buscar en esta tienda..."
          // The placeholder's text leaves room for an icon, which has its own place here.
          className="[&_input]:placeholder:-indent-5"
          inputMode="search"
          enterKeyHint="search"
          start={<Search />}
          end={
            search && (
              <IconButton isPlain label="Borrar búsqueda" icon={<X />} onClick={() => find('')} />
            )
          }
          value={search}
          onChange={find}
          // Enter closes the keyboard, so that the results are in sight.
          onKeyDown={({ key, currentTarget }) => key === 'Enter' && currentTarget.blur()}
        />
        {search ? (
          <div className="flex min-h-11 items-center justify-between">
            <p className="min-w-0 truncate text-soft">Resultados para "{search}"</p>
            <Button look="plain" size="small" className="-mr-4 shrink-0" onClick={() => find('')}>
              Ver todas las categorías
            </Button>
          </div>
        ) : (
          <ChipRow
            ref={dragScroll}
            label="Categorías"
            options={[
              { value: EVERYTHING, label: 'Todo' },
              ...categories.map(({ id, name }) => ({ value: String(id), label: name })),
            ]}
            value={category}
            onChange={(next) => choose({ search, category: next })}
          />
        )}
      </div>
      {found.length > 0 ? (
        <ProductGrid key={shown.round} products={found} {...grid} />
      ) : (
        <EmptyState icon={<SearchX />} title="No encontramos productos">
          {search ? 'Prueba con otra palabra.' : 'Esta categoría está vacía por ahora.'}
        </EmptyState>
      )}
    </section>
  )
}
