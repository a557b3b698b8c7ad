import { useQuery } from '@tanstack/react-query'
import { useRef } from 'react'
import { asNumber, or, record, rowsOf, asText } from '@/core/kept'
import { toCents } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { sameId, type WireId } from '@/core/wire'
import { useForm } from '@/core/writes/useForm'
import { useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { keptProduct } from '@/store/orders/keptGoods'
import { productQueries } from '@/store/products/productQueries'
import type { Product } from '@/store/records'
import { partOf } from '@/ui/lists/Loaded'
import { toast } from '@/ui/overlays/toast'
import type { OfflineClient, SellerOrderRequest } from '../sellerRecords'
import { useSellerOrder, workOf } from './useSellerOrder'

const READING_MS = 8000

export interface Line {
  product: Product
  quantity: number
}

const centsOf = (lines: readonly Line[]) =>
  lines.reduce((sum, { product, quantity }) => sum + toCents(product.price_usdt) * quantity, 0)

interface OrderDraft {
  lines: Line[]
  notes: string
}

/** How long a typed order is kept. At the next visit the shop wants other goods. */
const LASTS_MS = 12 * 3_600_000

/** The first line of the notes: the delivery address, as the order itself doesn't name it. */
function notesFor({ location }: OfflineClient): string {
  const place = location?.address || location?.maps_url
  return place ? `Entregar en: ${place}\n` : ''
}

export const keptOrder = record<Partial<OrderDraft & { place: string }>>({
  lines: or(rowsOf(record<Line>({ product: keptProduct, quantity: asNumber })), []),
  notes: or(asText, ''),
  place: or(asText, ''),
})

/** The order kept when the phone dropped the page, with the shop's current address in its notes. */
function useOrderFromBefore(workName: string, place: string): Partial<OrderDraft> {
  const before = useWorkFromBefore(workName, keptOrder, LASTS_MS)
  const { place: formerPlace = place, ...typed } = before ?? {}
  if (typed.notes) typed.notes = typed.notes.replace(formerPlace, () => place)
  return typed
}

/** The form for a shop's order, with the store's products. */
export function useOrderForm(
  storeId: WireId,
  client: OfflineClient,
  { isOpen, onClose }: DialogControl,
) {
  const products = partOf(useQuery(productQueries.full(storeId)), (all) =>
    all.filter(({ is_active }) => is_active !== false),
  )
  // At current prices, as the list may have been read again since the products were chosen.
  const pricedNow = (chosen: Line[]) =>
    chosen.map(({ product, quantity }) => ({
      product: products.data?.find(({ id }) => sameId(id, product.id)) ?? product,
      quantity,
    }))
  const ordering = useSellerOrder(storeId, client, onClose)
  const workName = workOf(storeId, client)
  const place = notesFor(client)
  /** Products with a typed fraction. It is rounded as the field is left, perhaps by pressing "send". */
  const cut = useRef(new Set<WireId>())
  const form = useForm({
    initial: { lines: [] as Line[], notes: place },
    typed: useOrderFromBefore(workName, place),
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
  useKeptWork(workName, isOpen && form.isChanged ? { ...form.changes, place } : null)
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

  const noteTyped = ({ id }: Product, isWhole: boolean) => {
    if (isWhole) cut.current.delete(id)
    else cut.current.add(id)
  }
  return {
    products,
    form,
    lines,
    lineOf,
    total: centsOf(lines) / 100,
    step,
    noteTyped,
    ordering,
  }
}
