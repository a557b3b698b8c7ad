/*
 * Defines how the product table shows each product: which columns it has, which of them sort, and
 * what each cell says. The dashboard supplies the exchange rates, categories, store and access
 * rights, and the column list closes over it, so it must be built anew when the dashboard changes.
 * Most cells only format fields of the product, while the Fires checkbox also writes back to it.
 */
import { formatAmount, formatBs } from '@/core/format'
import { mediaUrlVersioned } from '@/core/links/media'
import { positive, toNumber } from '@/core/numbers'
import { FALLBACK_PRODUCT_PHOTO } from '@/core/settings'
import { sameId } from '@/core/wire'
import type { Dashboard } from '@/store/dashboard'
import type { Product } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { SavedCheckbox } from '@/ui/fields/Toggles'
import type { Column } from '@/ui/lists/DataTable'
import { Photo } from '@/ui/Photo'
import { useUpdateProduct } from '../productWrites'
import { worthOfFires } from './priceTexts'

interface CellProps {
  product: Product
  dashboard: Dashboard
}

const NOTE = 'block text-note font-normal text-soft'

/**
 * Each sortKey must also be a key of SORT_VALUES in filteredProducts, or sortRows gets no function
 * to read the values with.
 */
export const productColumns = (dashboard: Dashboard): Column<Product>[] => [
  { title: 'Nombre', sortKey: 'name', cell: (product) => <Name {...{ product, dashboard }} /> },
  {
    title: 'USD / Bs',
    sortKey: 'price_usdt',
    isNumber: true,
    isMain: true,
    // At 36.5 Bs per USD, a price of 10 also shows 365 Bs; with a null rate the dollars stand
    // alone.
    cell: ({ price_usdt }) => (
      <div className="text-right">
        {formatAmount(price_usdt)} USD
        {dashboard.vesPerUsdt && (
          <span className={NOTE}>{formatBs(toNumber(price_usdt) * dashboard.vesPerUsdt)}</span>
        )}
      </div>
    ),
  },
  { title: 'Modificadores', isOffCards: true, cell: (product) => <Groups product={product} /> },
  {
    title: 'Fires / USD / Bs',
    isNumber: true,
    isOffCards: true,
    // A product without a positive price in Fires shows a dash. With one, the note below stays
    // empty if the Fires rate is missing, as worthOfFires then returns null.
    cell: ({ price_fires }) =>
      positive(price_fires) ? (
        <>
          {formatAmount(price_fires)} Fires
          <span className={NOTE}>{worthOfFires(price_fires, dashboard)}</span>
        </>
      ) : (
        '-'
      ),
  },
  { title: 'Stock', isNumber: true, cell: ({ stock }) => formatAmount(stock) },
  { title: 'Acepta Fires', cell: (product) => <AcceptsFires {...{ product, dashboard }} /> },
]

function Name({ product, dashboard: { store, categories } }: CellProps) {
  const { id, name, sku, image_url, updated_at, category_id, product_type } = product
  // Facts that don't apply are false, empty or undefined and drop out before joining, as in "Prod
  // · Horno · SKU 7". Only an explicit false hides a product; a missing flag doesn't.
  const facts = [
    // A hidden product says so, or staff would take it for one on sale.
    (product.is_active === false || product.is_menu_item === false) && 'No visible',
    product_type === 'service' ? 'Serv' : 'Prod',
    categories.find((category) => sameId(category.id, category_id))?.name,
    sku && `SKU ${sku}`,
  ]
  return (
    <span className="flex items-center gap-3 @3xl:min-w-48">
      <Photo
        sources={[
          mediaUrlVersioned(image_url, updated_at ?? image_url ?? id),
          mediaUrlVersioned(store.logo_url, store.updated_at ?? store.logo_url ?? store.id),
          FALLBACK_PRODUCT_PHOTO,
        ]}
        sign={<span className="text-center text-[0.6875rem] leading-none">Sin foto</span>}
        className="size-10 shrink-0 rounded-lg"
      />
      <span>
        {name}
        <span className={NOTE}>{facts.filter(Boolean).join(' · ')}</span>
      </span>
    </span>
  )
}

function Groups({ product: { modifiers } }: { product: Product }) {
  // Keeps one name per modifier row, repeats included, as they are counted below; null rows and
  // rows without a group drop out.
  const names = (modifiers ?? []).flatMap((row) => row?.group_name || [])
  if (names.length === 0) return <span className="text-note text-faint">Sin modificadores</span>
  // Three rows of "Talla" and one of "Color" give "Talla (3)" and "Color (1)", in the order in
  // which the groups first appear.
  return (
    <div className="flex flex-wrap gap-1">
      {[...new Set(names)].map((name) => (
        <Badge key={name} tone="accent">
          {name} ({names.filter((one) => one === name).length})
        </Badge>
      ))}
    </div>
  )
}

/**
 * It is a component of its own because it calls a hook, which a plain cell function may not do.
 * Saving sends only accepts_fires, so the product's other fields aren't part of the write.
 */
function AcceptsFires({ product, dashboard }: CellProps) {
  const update = useUpdateProduct(dashboard.store)
  return (
    <SavedCheckbox
      label={<span className="sr-only">Acepta Fires: {product.name}</span>}
      className="inline-flex! px-1 align-middle"
      disabled={!dashboard.access.canManageInventory}
      checked={Boolean(product.accepts_fires)}
      save={(accepts_fires) => update.run({ productId: product.id, data: { accepts_fires } })}
    />
  )
}
