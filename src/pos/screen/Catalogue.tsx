import { Package, Search, SearchX } from 'lucide-react'
import {
  type KeyboardEvent,
  type RefObject,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { isKeyboardUp } from '@/core/device/isKeyboardUp'
import { formatBs, formatUsd } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { CardsInSight } from '@/core/screens/CardsInSight'
import { plainText, searchIn } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import { useKnownRates } from '@/store/money/useRates'
import { pricingGroup } from '@/store/products/modifierSelection'
import { basePriceUsd } from '@/store/products/prices'
import { productImageUrls } from '@/store/products/productImages'
import { isForTillBuyer } from '@/store/products/tiers'
import type { Product, ProductCategory } from '@/store/records'
import { leftOfProduct } from '@/store/stock/stock'
import { ChipRow } from '@/ui/ChipRow'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { Photo } from '@/ui/Photo'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { useTimeout } from '@/ui/useTimeout'
import { watchScans } from '../scans/watchScans'

const ALL = 'all'
const NOTHING_CHOSEN = { search: '', category: ALL, round: 0 }
const LEAST_CARD_PX = 164
/** A search without a match counts as missed after this time: a typing mistake is corrected by then. */
const MISSED_MS = 1000
const byName = searchIn<Product>(({ name }) => [name])
const keyOf = ({ id }: Product) => id
const ONLY_DIGITS = /^\s*\d+\s*$/

/** Letters that are typed while no field has the focus go to the search. */
function leadKeysTo(field: RefObject<HTMLInputElement | null>) {
  const listener = ({ key, target, ctrlKey, altKey, metaKey }: globalThis.KeyboardEvent) => {
    const isForNobody =
      target instanceof Element &&
      target.matches('body, h1, button, a, ul') &&
      !target.closest('[role$=dialog]')
    // Shortcuts are left to the browser, and the space bar to the button that has the focus.
    if (!isForNobody || ctrlKey || altKey || metaKey || !/^[\p{L}\d]$/u.test(key)) return
    field.current?.focus()
    field.current?.select()
  }
  window.addEventListener('keydown', listener)
  return () => window.removeEventListener('keydown', listener)
}

interface CatalogueProps {
  products: Product[]
  categories: ProductCategory[]
  /** The price tier of the sale's customer. */
  tier: WireId | null | undefined
  onPick: (product: Product) => void
  /** Called when the search finds nothing: the product may have been added since the catalogue was read. */
  onMissed: () => void
}

/** The store's products. Enter in the search adds the first match, and a scan the product with its code. */
export function Catalogue({ products, categories, tier, onPick, onMissed }: CatalogueProps) {
  const [chosen, setChosen] = useState(NOTHING_CHOSEN)
  const { search, category, round } = chosen
  const top = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLInputElement>(null)
  const hasKeyboard = useMediaQuery('(pointer: fine)', { noSsr: true })
  /** A chosen category that was deleted counts as "all". */
  const inUse = (chosenId: string) =>
    categories.some(({ id }) => sameId(id, chosenId)) ? chosenId : ALL
  /** Products are found only by their whole code: parts of codes disturb a search such as "losartán 50". */
  const coded = (text: string) => products.filter(({ sku }) => sku && sku === text.trim())
  const known = (text: string, among: string) => {
    const bearers = coded(text)
    if (bearers.length > 0) return bearers
    const asked = inUse(among)
    return products
      .filter(({ category_id }) => asked === ALL || sameId(category_id, asked))
      .filter(byName(text))
  }
  const isForBuyer = (product: Product) => isForTillBuyer(product, tier)
  const found = (text: string, among: string) => known(text, among).filter(isForBuyer)
  // The typed letter shows at once and the products right after it, except when their list begins anew.
  const late = useDeferredValue(chosen)
  const shown = late.round === round ? late : chosen

  const choose = (next: Partial<typeof NOTHING_CHOSEN>) => {
    // What Enter adds must be in sight, so a scrolled list begins anew: the same grid keeps its position.
    const isScrolled = top.current!.getBoundingClientRect().y < 0
    if (isScrolled || isKeyboardUp()) top.current!.scrollIntoView()
    setChosen({ ...chosen, ...next, round: isScrolled ? round + 1 : round })
  }

  const isMissed = search && known(search, ALL).length === 0
  useTimeout(isMissed ? MISSED_MS : null, onMissed)

  useEffect(() => leadKeysTo(field), [])

  const ringUp = (product: Product) => {
    onPick(product)
    choose({ search: '' })
  }

  const ringUpCode = (code: string) => {
    const bearers = coded(code)
    const [first, second] = bearers.filter(isForBuyer)
    if (first && !second) return ringUp(first)
    // Two products share this code, and only the cashier sees which one it is.
    flushSync(() => choose({ search: code }))
    field.current?.select()
    toast.error(
      bearers.length > 0
        ? 'No se agregó: mira el catálogo'
        : `Ningún producto tiene el código ${code}`,
    )
  }
  const onScan = useEffectEvent(ringUpCode)
  useEffect(() => watchScans((code) => onScan(code)), [])

  const pickFirst = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || !search.trim()) return
    const isCode = coded(search).length > 0
    // On a touch screen Enter only puts the keyboard away.
    if (!hasKeyboard && !isCode) return
    event.preventDefault()
    if (isCode) return ringUpCode(search.trim())
    // The text is selected, so that the next search replaces it.
    field.current?.select()
    const matches = found(search, category)
    // An exact name comes first: "7up" is the can, even if the bottle stands before it.
    const named = matches.find(({ name }) => name && plainText(name) === plainText(search.trim()))
    const first = named ?? matches[0]
    // Digits alone add nothing: they may have been meant for a quantity.
    if (first && !ONLY_DIGITS.test(search)) ringUp(first)
  }

  return (
    <div className="min-w-0 flex-1">
      <div ref={top} className="scroll-mt-[calc(var(--bar-top)+1rem)]" />
      <div className="z-10 grid grid-cols-1 gap-3 pb-3 lg:sticky lg:top-(--bar-top) lg:-mt-4 lg:-mr-5 lg:-ml-6 lg:bg-base/90 lg:pt-4 lg:pr-5 lg:pl-6 lg:backdrop-blur">
        <TextField
          isLabelHidden
          ref={field}
          type="search"
          label="Buscar producto..."
          placeholder="Buscar producto..."
          autoComplete="off"
          autoFocus={hasKeyboard}
          start={<Search />}
          value={search}
          onChange={(text) => {
            // If the chosen category has no match, all are searched: it may be left from the last
            // sale, with its chip out of sight. Digits change nothing, because a scan types here, too.
            const isHere = ONLY_DIGITS.test(text) || known(text, category)[0]
            choose({ search: text, ...(!isHere && { category: ALL }) })
          }}
          onKeyDown={pickFirst}
        />
        <ChipRow
          label="Categorías"
          value={inUse(category)}
          onChange={(next) => choose({ category: next })}
          options={[
            { value: ALL, label: 'Todos los Productos' },
            ...categories.map(({ id, name }) => ({ value: String(id), label: name })),
          ]}
        />
      </div>
      <Grid
        key={shown.round}
        products={found(shown.search, shown.category)}
        isForOthers={known(shown.search, shown.category).length > 0}
        onPick={onPick}
      />
    </div>
  )
}

function Grid({
  products,
  isForOthers,
  onPick,
}: Pick<CatalogueProps, 'products' | 'onPick'> & {
  /** Whether the search has found products that are only for other customers. */
  isForOthers: boolean
}) {
  // The columns depend on the grid's width, not the window's: the order panel can be dragged wider.
  const [columns, setColumns] = useState(0)
  const measure = (grid: HTMLDivElement) => {
    const fit = () => setColumns(Math.max(2, Math.floor(grid.clientWidth / LEAST_CARD_PX)))
    const observer = new ResizeObserver(fit)
    observer.observe(grid)
    fit()
    return () => observer.disconnect()
  }
  return (
    <div ref={measure} className="@container">
      {/* Read aloud, so that a cashier who doesn't see it hears that Enter has added nothing. */}
      <div role="status">
        {products.length === 0 && (
          <EmptyState icon={<SearchX />} title="No hay productos que mostrar">
            {isForOthers &&
              'Lo que buscas es solo para algunos clientes: elige primero al cliente.'}
          </EmptyState>
        )}
      </div>
      {columns > 0 && (
        <CardsInSight label="Productos" items={products} rowPx={140} {...{ columns, keyOf }}>
          {(product) => <ProductCard {...{ product, onPick }} />}
        </CardsInSight>
      )}
    </div>
  )
}

function ProductCard({ product, onPick }: { product: Product } & Pick<CatalogueProps, 'onPick'>) {
  const { bs } = useKnownRates()
  const price = basePriceUsd(product)
  const isByOption = pricingGroup(product) !== undefined
  const rest = leftOfProduct(product)
  const isOut = rest?.left === 0
  return (
    <button
      type="button"
      onClick={() => onPick(product)}
      className={cx(
        'grid size-full touch-manipulation grid-cols-[1fr_auto] grid-rows-[1fr_auto_auto] gap-x-2 rounded-card border border-line p-3 text-left roomy:grid-rows-[auto_1fr_auto_auto]',
        'hover:border-faint active:border-accent active:bg-raised',
        isOut ? 'text-soft' : 'bg-panel',
      )}
    >
      {/* Long names are shown in full: the brand or the size often stands last. */}
      <span className="line-clamp-6 leading-snug font-semibold wrap-anywhere roomy:col-span-2">
        {product.name}
      </span>
      <Photo
        sources={[
          mediaUrlVersioned(product.image_thumb_url, product.updated_at),
          ...productImageUrls(product),
        ]}
        sign={<Package />}
        className={cx(
          // With the largest letters, the name needs the picture's room.
          'size-11 rounded-field @max-[26ch]:hidden roomy:order-first roomy:col-span-2 roomy:mb-2 roomy:h-22 roomy:w-full',
          isOut && 'opacity-40',
        )}
      />
      <span className="col-span-2 mt-1.5 text-section font-extrabold">
        {isByOption ? 'Según opción' : formatUsd(price)}
      </span>
      <span className="col-span-2 flex min-h-[1lh] flex-wrap justify-between gap-x-2 text-note text-faint">
        {bs !== null && !isByOption && formatBs(price * bs)}
        {rest && (
          <span className={cx(isOut && 'font-semibold text-bad')}>
            {' '}
            {rest.kind === 'seats' ? 'Cupos' : 'Stock'}: {rest.left.toLocaleString('es-VE')}
          </span>
        )}
      </span>
    </button>
  )
}
