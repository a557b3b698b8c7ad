/*
 * Draws the outcome of a product search as a panel with a fixed heading and a scrolling list. It
 * keeps no state: the parent supplies the search, decides when sending is blocked and removes the
 * panel on `onClose`.
 */
import { Package, X } from 'lucide-react'
import { formatUsd } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { Avatar } from '@/ui/Avatar'
import { IconButton } from '@/ui/IconButton'
import { List, ListRow } from '@/ui/lists/List'
import type { CardProduct } from '../productCard'
import type { ProductSearch } from '../records'

/** The products that a search in the reply field has found. A press sends one to the customer. */
export function ProductResults({
  search: { results, searchTerm },
  isBusy,
  onSend,
  onClose,
}: {
  /**
   * An empty `results` still opens the panel: the heading shows the term with (0), and a sentence
   * takes the place of the list.
   */
  search: ProductSearch
  /**
   * While true, a press on a row does nothing, so a second product can't go out before the first
   * is done. The rows don't look disabled, and closing still works.
   */
  isBusy: boolean
  /**
   * Receives the found product as it is. A sold-out one can be sent too, because `sold_out` only
   * adds its text to the note.
   */
  onSend: (product: CardProduct) => void
  onClose: () => void
}) {
  // The height is capped at 60% of the parent. The second grid row may shrink to 0, and that makes
  // the list scroll inside the panel instead of pushing the heading or the chat away.
  return (
    <section className="grid max-h-[60%] min-h-0 grid-rows-[auto_minmax(0,1fr)] border-t border-line px-4 pb-3">
      <header className="flex items-center justify-between gap-2">
        <h3 className="min-w-0 truncate text-note font-semibold text-soft">
          Resultados para "{searchTerm}" ({results.length})
        </h3>
        <IconButton isPlain label="Cerrar resultados" icon={<X />} onClick={onClose} />
      </header>
      <div className="overflow-y-auto overscroll-contain">
        {results.length === 0 ? (
          <p className="text-soft">No se encontraron productos con ese término</p>
        ) : (
          <List label="Productos">
            {results.map((product) => (
              <ListRow
                key={product.id}
                icon={
                  <Avatar
                    isSquare
                    name={product.name}
                    src={mediaUrl(product.image_url)}
                    fallback={<Package className="size-5" />}
                  />
                }
                title={product.name}
                note={
                  <>
                    {product.sku && `SKU: ${product.sku} · `}
                    {product.category_name || 'Sin categoría'}
                    {product.sold_out && (
                      <span className="block font-semibold text-bad">{product.sold_out}</span>
                    )}
                  </>
                }
                end={formatUsd(product.price)}
                endNote=" Enviar"
                onPress={() => !isBusy && onSend(product)}
              />
            ))}
          </List>
        )}
      </div>
    </section>
  )
}
