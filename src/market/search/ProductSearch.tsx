/*
 * Holds the market's search field, the list of hits beneath it and the dialog of a chosen product.
 * The typed text drives the search, while a separate open flag decides whether the list shows, so
 * the list can close without losing the text. Choosing a hit closes the list and opens the dialog.
 * Arrow keys move the focus between the field and the hits.
 */
import { Search } from 'lucide-react'
import { type KeyboardEvent, Suspense, useEffect, useRef, useState } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { TextField } from '@/ui/fields/TextField'
import { Spinner } from '@/ui/Spinner'
import type { ProductSearchHit } from '../records'
import type { OpenedProduct } from './MarketProductModal'
import { isSearchable, useProductSearch } from './useProductSearch'

const MarketProductModal = lazyPart(() =>
  import('./MarketProductModal').then((m) => m.MarketProductModal),
)
const SearchResults = lazyPart(() => import('./SearchResults').then((m) => m.SearchResults))

/** Finds the products of all stores, in a list that lies over the page. */
export function ProductSearch() {
  // Marks what counts as inside: the field and the list, but not the product dialog, which is
  // rendered beside it.
  const block = useRef<HTMLDivElement>(null)
  const beforeField = useRef<HTMLSpanElement>(null)
  const [text, setText] = useState('')
  const [isOpen, setIsOpen] = useState(false)
  const search = useProductSearch(text)
  const [opened, setOpened] = useState<OpenedProduct | null>(null)
  const close = () => setOpened(null)
  // Both are needed: the list stays hidden for a text that can't be searched, even while the field
  // has the focus.
  const isListShown = isOpen && isSearchable(text)

  useEffect(() => {
    // The controller itself is passed as the listener options, which works because it has a signal
    // property. One abort then removes both listeners.
    const listening = new AbortController()
    const closeFromOutside = ({ target }: Event) => {
      if (!block.current?.contains(target as Node)) setIsOpen(false)
    }
    document.addEventListener('mousedown', closeFromOutside, listening)
    // A press outside is caught by mousedown, and leaving with the Tab key by focusin.
    document.addEventListener('focusin', closeFromOutside, listening)
    return () => listening.abort()
  }, [])

  const openMarketProduct = (hit: ProductSearchHit) => {
    // The dialog returns the focus to where it was. The row is gone by then, and the field opens a
    // phone's keyboard, so this element takes it first.
    beforeField.current?.focus({ preventScroll: true })
    setIsOpen(false)
    setOpened({ product: hit })
  }

  const steer = (event: KeyboardEvent<HTMLElement>) => {
    // Read from the page at each key press, so the stops match the hits now shown: the field is at
    // 0 and the hits follow in order.
    const stops = [
      ...event.currentTarget.querySelectorAll<HTMLElement>('[type=search], [data-hit]'),
    ]
    if (event.key === 'Escape' && isListShown) {
      event.preventDefault()
      // The focus goes first, because the field's onFocus opens the list. The false set after it
      // is the last update and wins.
      stops[0]?.focus()
      setIsOpen(false)
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      event.preventDefault()
      setIsOpen(true)
      // A hit counts as current when anything in its row has the focus, such as its cart button.
      // The field has no row and is compared itself.
      const here = stops.findIndex((stop) => (stop.closest('li') ?? stop).matches(':focus-within'))
      // From the field at 0, down goes to the first hit at 1. Up from the field asks for -1 and
      // down from the last hit for one past the end; both find nothing, so the focus stays.
      stops[here + (event.key === 'ArrowDown' ? 1 : -1)]?.focus()
    }
  }

  return (
    <>
      <div ref={block} role="search" onKeyDown={steer} className="relative">
        <span ref={beforeField} tabIndex={-1} className="absolute outline-none" />
        <TextField
          type="search"
          label="Buscar productos"
          isLabelHidden
          placeholder="¿Qué estás buscando hoy?..."
          autoComplete="off"
          data-tutorial-target="market-search"
          start={<Search />}
          value={text}
          onChange={(typed) => {
            setText(typed)
            // Typing brings the list back after Escape has closed it while the focus stayed in the
            // field.
            setIsOpen(true)
          }}
          onFocus={() => {
            setIsOpen(true)
            // The code of the list and the dialog starts loading while the visitor is still
            // typing.
            SearchResults.preload()
            MarketProductModal.preload()
          }}
        />
        {isListShown && (
          <div className="absolute inset-x-0 top-full z-10 mt-2 max-h-100 animate-appear overflow-y-auto overscroll-contain rounded-card border border-line bg-panel shadow-2xl shadow-veil/50">
            <Suspense fallback={<Searching />}>
              {search.isSearching ? (
                <Searching />
              ) : (
                <SearchResults {...search} text={text} onOpen={openMarketProduct} />
              )}
            </Suspense>
          </div>
        )}
      </div>
      <MountOnOpen isOpen={opened !== null} onClose={close}>
        <MarketProductModal {...{ opened }} onClose={close} />
      </MountOnOpen>
    </>
  )
}

const Searching = () => (
  <p className="flex items-center justify-center gap-3 p-6 text-soft">
    <Spinner className="text-accent" /> Buscando productos...
  </p>
)
