import { useQuery } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { dayOf } from '@/core/dates/dayRange'
import { formatUsd } from '@/core/format'
import { toCents } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { searchIn } from '@/core/search'
import { sameId, type WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { onePressOf } from '@/options/whatIsMissing'
import { productQueries } from '@/store/products/productQueries'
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
import { toast } from '@/ui/overlays/toast'
import type { OfflineClient, SellerOrderRequest } from '../sellerRecords'
import { useSellerOrder, workOf } from './useSellerOrder'

/** The order names its products alone, so what comes with an option can't be sold here. */
const needsOptions = (product: Product) => {
  // Options that are switched off stay in the store's own records.
  if (product.has_modifiers === false) return false
  const { options, asked } = onePressOf(product)
  return options.length > 0 || asked !== null
}

/** A phone can't draw thousands; where there are more, a search finds them. */
const MOST_SHOWN = 200
const READING_MS = 8000
const productSearch = searchIn<Product>(({ name, sku }) => [name, sku])

interface Line {
  product: Product
  quantity: number
}

const centsOf = (lines: readonly Line[]) =>
  lines.reduce((sum, { product, quantity }) => sum + toCents(product.price_usdt) * quantity, 0)

interface OrderDraft {
  lines: Line[]
  notes: string
}

/** Monday's orders are taken on Sunday night, and not all before midnight. */
const lastEvening = () => dayOf(new Date(backendNow() - 4 * 3_600_000))

/** An order that a phone has dropped goes on that day: at the next visit its shop wants other goods. */
function useOrderFromBefore(workName: string): OrderDraft | undefined {
  const before = useWorkFromBefore<OrderDraft & { day: string }>(workName)
  const isOver = !before || before.day < lastEvening()
  return isOver ? undefined : { lines: before.lines, notes: before.notes }
}

/** Whoever brings it reads the order, and nothing of its seller's own book. */
function notesFor({ location }: OfflineClient): string {
  const place = location?.address || location?.maps_url
  return place ? `Entregar en: ${place}\n` : ''
}

export function SellerOrderDialog({
  storeId,
  client,
  isOpen,
  onClose,
}: DialogControl & { storeId: WireId; client: OfflineClient }) {
  const products = partOf(useQuery(productQueries.full(storeId)), (all) =>
    all.filter(({ is_active }) => is_active !== false),
  )
  // At the price that the store asks by now: the list may have come while products were chosen.
  const pricedNow = (chosen: Line[]) =>
    chosen.map(({ product, quantity }) => ({
      product: products.data?.find(({ id }) => sameId(id, product.id)) ?? product,
      quantity,
    }))
  const [search, setSearch] = useState('')
  const ordering = useSellerOrder(storeId, client, onClose)
  const workName = workOf(storeId, client)
  /** Of which a fraction was typed: the press that leaves its field may be the one that sends. */
  const cut = useRef(new Set<WireId>())
  const form = useForm({
    initial: { lines: [] as Line[], notes: notesFor(client) },
    typed: useOrderFromBefore(workName),
    send: ({ lines, notes }) => {
      if (lines.length === 0) {
        toast.error('Agrega al menos un producto')
        return false
      }
      const rounded = lines.filter(({ product }) => cut.current.has(product.id))
      cut.current.clear()
      if (rounded.length > 0) {
        const left = rounded.map(({ product, quantity }) => `${quantity} × ${product.name}`)
        const text = `Solo cantidades enteras: quedó en ${left.join(', ')}. ¿Por peso? Véndelo por 100 g.`
        toast.error(text, { duration: READING_MS })
        return false
      }
      const order: SellerOrderRequest = {
        offline_client_id: client.id,
        items: lines.map(({ product, quantity }) => ({ product_id: product.id, quantity })),
        type: 'pickup',
        notes: notes || undefined,
      }
      return ordering.run(order, centsOf(pricedNow(lines)))
    },
    isReady: ordering.open === undefined,
  })
  useKeptWork(workName, isOpen && form.isChanged ? { ...form.values, day: dayOf() } : null)
  const lines = pricedNow(form.values.lines)
  const lineOf = ({ id }: Product) => lines.find(({ product }) => product.id === id)
  const step = (product: Product, by: number) => {
    const known = lineOf(product)
    cut.current.delete(product.id)
    form.set({
      lines: known
        ? lines
            .map((line) => (line === known ? { ...line, quantity: line.quantity + by } : line))
            .filter(({ quantity }) => quantity > 0)
        : [...lines, { product, quantity: 1 }],
    })
  }

  return (
    <Dialog
      {...{ isOpen, onClose }}
      title={`Crear Pedido — ${client.store_name ?? ''}`}
      note={`Tel: ${client.phone_normalized || client.phone || ''}`}
      width="columns"
      isBusy={form.isSending}
    >
      <Form form={form}>
        {/* One height throughout: a growing sheet would move another product under the finger. */}
        <div className="flex h-[54dvh] gap-4 *:min-w-0 *:overflow-y-auto max-md:flex-col md:gap-8">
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
            {lines.length > 0 && (
              <ChosenLines
                lines={lines}
                onStep={step}
                onTyped={({ id }, isWhole) =>
                  isWhole ? cut.current.delete(id) : cut.current.add(id)
                }
              />
            )}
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
          <span>Total</span> <span>{formatUsd(centsOf(lines) / 100)} USDT</span>
        </p>
        <OpenOutcome of={ordering}>{() => 'El último pedido de este cliente.'}</OpenOutcome>
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={() => form.leave(onClose)}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>{form.isSending ? 'Creando…' : 'Crear Pedido'}</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}

function ChosenLines({
  lines,
  onStep,
  onTyped,
}: {
  lines: Line[]
  onStep: (product: Product, by: number) => void
  onTyped: (product: Product, isWhole: boolean) => void
}) {
  return (
    <Section title="Items seleccionados">
      {/* What was just tapped is in sight, however long the order is. */}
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
