/*
 * Shows the product or ingredient that an invoice line is linked to, or a search field while there
 * is none. The link and the typed text live on the line in the form; the component itself only
 * remembers whether the suggestions are open. Typing patches the search term, while choosing a
 * suggestion or pressing the cross patches the link. Those two swap one control for another, so
 * they go through relink, which also moves the focus.
 */
import { Package, X } from 'lucide-react'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { mediaUrl } from '@/core/links/media'
import { SuggestField } from '@/ui/fields/SuggestField'
import { IconButton } from '@/ui/IconButton'
import { Photo } from '@/ui/Photo'
import { type LinePatch, UNLINKED } from './lines'
import { suggestionsFor } from './links'
import type { LineProps } from './usePurchaseInvoiceForm'

/** What a line buys: a search field until it is linked to a product or an ingredient. */
export function LineGoods({ form, line }: LineProps) {
  const { products, ingredients } = form.reads
  const [isSuggesting, setIsSuggesting] = useState(false)
  // The wrapper stays mounted when its content is swapped, so the ref is valid before and after
  // linking.
  const place = useRef<HTMLDivElement>(null)
  // A product wins over an ingredient if the line should have both.
  const record = line.product ?? line.ingredient

  // Linking replaces the focused control, so the new one gets the focus.
  const relink = (patch: LinePatch) => {
    // React has to render the swap before the next line runs. With an ordinary update the query
    // would still find the old control, and the focus would be lost when that one is removed.
    flushSync(() => form.updateItem(line.key, patch))
    // After unlinking this finds the search input. After linking it finds the cross, which is why
    // that button has an explicit tabIndex.
    place.current?.querySelector<HTMLElement>('input, [tabindex]')?.focus()
  }

  return (
    <div ref={place}>
      {record ? (
        <div className="flex min-h-12 items-center gap-2 rounded-field bg-accent/10 pl-1.5 @max-4xl:mt-6">
          <Photo
            sources={[line.imageUrlDraft, line.product?.image_url].map(mediaUrl)}
            sign={<Package className="size-4" />}
            className="size-9 shrink-0 rounded-lg"
          />
          <span className="min-w-0 flex-1 leading-tight">
            <span className="line-clamp-2 font-semibold">{record.name || line.searchTerm}</span>
            {line.sku && <span className="block truncate text-note text-soft">#{line.sku}</span>}
          </span>
          <IconButton
            isPlain
            tabIndex={0}
            label="Desvincular"
            icon={<X />}
            onClick={() => relink(UNLINKED)}
          />
        </div>
      ) : (
        <SuggestField
          label={line.kind === 'product' ? 'Producto' : 'Ingrediente'}
          placeholder={line.kind === 'product' ? 'Nombre o SKU...' : 'Nombre...'}
          value={line.searchTerm}
          onChange={(searchTerm) => form.updateItem(line.key, { searchTerm })}
          suggestions={suggestionsFor(line, products.data ?? [], ingredients.data ?? [])}
          isLoading={products.isLoading || ingredients.isLoading}
          isOpen={isSuggesting}
          onOpenChange={setIsSuggesting}
          keyOf={({ key }) => key}
          onChoose={({ patch }) => relink(patch)}
          renderSuggestion={({ name, sku, kind }) => (
            <>
              {name}
              <span className="block text-note text-faint">
                {sku && `#${sku} · `}
                {kind}
              </span>
            </>
          )}
        />
      )}
    </div>
  )
}
