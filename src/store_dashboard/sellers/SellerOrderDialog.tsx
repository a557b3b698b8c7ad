/*
 * Lets a field seller put together an order for one client: products on one side, the chosen lines
 * and a note on the other. The order itself lives in `useOrderForm`; this dialog only shows its
 * lines and total and passes presses on to `step`. Pressing a product adds one, and the steppers
 * of the chosen lines change it from there. Products that need options or are sold out stay in the
 * list with a note telling why, but can't be pressed.
 */
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import { searchIn } from '@/core/search'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { onePressOf } from '@/options/whatIsMissing'
import type { Product } from '@/store/records'
import { demandsOf, shortages, soldOutWord } from '@/store/stock/stock'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { SearchField } from '@/ui/fields/SearchField'
import { Stepper } from '@/ui/fields/Stepper'
import { TextArea } from '@/ui/fields/TextField'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, partOf } from '@/ui/lists/Loaded'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { OfflineClient } from '../sellerRecords'
import { type Line, useOrderForm } from './useOrderForm'

/** Whether a product needs options. It can't be sold here then, as these orders can't name any. */
const needsOptions = (product: Product) => {
  // Options that are switched off are still in the product's record.
  if (product.has_modifiers === false) return false
  // Asks what a single press would lead to: options that would have to go with the product, or a
  // question still open. Either one rules the product out here. The check above compares with
  // `false`, so a product whose flag is missing is still looked at.
  const { options, asked } = onePressOf(product)
  return options.length > 0 || asked !== null
}

/** A phone can't show thousands of products; a longer list has a search. */
const MOST_SHOWN = 200
/**
 * Matches by name or SKU. The search runs over all products and the cut to 200 comes after it, so
 * the 250th product can be found by typing, though it isn't in the first view.
 */
const productSearch = searchIn<Product>(({ name, sku }) => [name, sku])

export function SellerOrderDialog({
  storeId,
  client,
  isOpen,
  onClose,
}: DialogControl & { storeId: WireId; client: OfflineClient }) {
  // The search only narrows what is shown. Lines already chosen stay in the order even when their
  // product no longer matches.
  const [search, setSearch] = useState('')
  // `lineOf` finds the chosen line of a product, for the badge with its quantity, and `step`
  // changes that quantity. `ordering` is the write itself: it can close the form, and its outcome
  // is shown below the form, outside the fields.
  const { products, form, lines, lineOf, total, step, noteTyped, ordering } = useOrderForm(
    storeId,
    client,
    { isOpen, onClose },
  )

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={`Crear Pedido — ${client.store_name ?? ''}`}
      note={`Tel: ${client.phone_normalized || client.phone || ''}`}
      width="columns"
      isBusy={form.isSending}
    >
      <Form form={form} isClosed={ordering.isClosed}>
        {/* The height is fixed, so that no product moves under the finger. */}
        <div className="flex h-[max(54dvh,20rem)] gap-4 *:min-w-0 *:overflow-y-auto max-md:flex-col md:gap-8">
          <div className="flex-1 rounded-card">
            {products.data && products.data.length > MOST_SHOWN && (
              <SearchField
                label="Buscar producto..."
                className="sticky top-0 z-1 mb-2 bg-panel"
                value={search}
                onChange={setSearch}
              />
            )}
            <LoadedList
              read={partOf(products, (all) =>
                all.filter(productSearch(search)).slice(0, MOST_SHOWN),
              )}
              label="Productos"
              failure="No se pudieron cargar los productos."
              empty={
                search
                  ? 'Sin productos que coincidan con la búsqueda.'
                  : 'La tienda no tiene productos activos.'
              }
            >
              {(product) => (
                <ListRow
                  key={product.id}
                  title={product.name}
                  note={
                    needsOptions(product)
                      ? 'Tiene opciones: véndelo en Caja'
                      : [formatUsd(product.price_usdt), soldOutWord(product)]
                          .filter(Boolean)
                          .join(' · ')
                  }
                  end={
                    lineOf(product) && <Badge tone="accent">× {lineOf(product)?.quantity}</Badge>
                  }
                  onPress={
                    needsOptions(product) || soldOutWord(product)
                      ? undefined
                      : () => step(product, 1)
                  }
                />
              )}
            </LoadedList>
          </div>
          <div className="grid content-start gap-4 max-md:max-h-[55%] md:flex-1">
            {lines.length > 0 && <ChosenLines lines={lines} onStep={step} onTyped={noteTyped} />}
            <TextArea
              label="Notas"
              isLabelHidden
              rows={2}
              placeholder="Notas del pedido (opcional)"
              {...form.field('notes')}
            />
          </div>
        </div>
        <p className="flex justify-between border-t border-line pt-3 text-section">
          <span>Total</span> <span>{formatUsd(total)} USDT</span>
        </p>
      </Form>
      <div className="pt-4 empty:hidden">
        <OpenOutcome of={ordering}>{() => 'El último pedido de este cliente.'}</OpenOutcome>
      </div>
      <DialogActions>
        <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onClose)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>{form.isSending ? 'Creando…' : 'Crear Pedido'}</Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * The chosen products with their quantities, drawn only when there is at least one. It keeps
 * nothing itself: presses and typed counts go back to the order's hook, and the new lines come in
 * as props.
 */
function ChosenLines({
  lines,
  onStep,
  onTyped,
}: {
  lines: Line[]
  /**
   * `by` is the change and not the new quantity; a press in the product list is the same call with
   * 1.
   */
  onStep: (product: Product, by: number) => void
  /**
   * Tells whether the text typed as a count is a whole number, so that the form knows of an entry
   * that can't be used as it stands.
   */
  onTyped: (product: Product, isWhole: boolean) => void
}) {
  // The order of the lines is turned round in a copy, as `reverse` would change the caller's array
  // while rendering. Each line is checked against the stock by itself, with its own product and
  // quantity, so that a shortage shows under the product concerned. The product's name is cut from
  // the message because it stands right above it.
  return (
    <Section title="Items seleccionados">
      {/* The last chosen product comes first, so that it is in sight. */}
      {lines.toReversed().map(({ product, quantity }) => (
        <div key={product.id} className="flex items-center justify-between gap-3">
          <span className="min-w-0 wrap-anywhere">
            {product.name}
            {shortages(demandsOf([product], [{ product_id: product.id, quantity }])).map((text) => (
              <span key={text} className="block text-note text-bad">
                {text.replace(`: ${product.name}`, '')}
              </span>
            ))}
          </span>
          <Stepper
            label={product.name}
            count={quantity}
            onStep={(by) => onStep(product, by)}
            onTyped={(isWhole) => onTyped(product, isWhole)}
          />
        </div>
      ))}
    </Section>
  )
}
