/*
 * Shows products, ingredients and services in one table, with filters, an export and buttons that
 * open dialogs. `useStock` reads the two lists, `inventoryItemsOf` merges them into items of one
 * shape, and `arrangeItems` picks the type and sorts. `DataTable` then applies the search and the
 * row limit. The filters are held by `useListAddress`, but the hidden columns are plain component
 * state and are forgotten when the section unmounts. Dialogs come from two piles: the section's
 * own `dialogs` and the dashboard's.
 */
import { useState } from 'react'
import { runExport } from '@/core/files/useExport'
import { formatShortAmount } from '@/core/format'
import { useListAddress } from '@/core/links/useListAddress'
import { LatePopover } from '@/core/screens/lateDialogs'
import type { InventoryItem } from '@/store/stock/inventoryRecords'
import { Badge, type Tone } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { SearchField } from '@/ui/fields/SearchField'
import { Checkbox } from '@/ui/fields/Toggles'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { partOf } from '@/ui/lists/Loaded'
import { ToolRow } from '@/ui/ToolRow'
import { ShoppingListButtons } from '../shopping/ShoppingListButtons'
import type { InventorySectionProps } from './dialogs'
import { exportInventoryCsv } from './inventoryCsv'
import { withUnit } from './quantities'
import { ShortageMark } from './ShortageMark'
import { arrangeItems, inventoryItemsOf, needsSearch, STOCK_ORDERS, stockSearch } from './stockRows'
import { STOCK_FAILURE, useStock } from './useStock'

/**
 * Keyed by the type that `inventoryItemsOf` gives an item. A new type needs an entry here, and one
 * in `TYPE_FILTERS` if staff should be able to filter by it.
 */
const TYPES: Record<InventoryItem['type'], { badge: string; tone: Tone }> = {
  product: { badge: 'PROD', tone: 'accent' },
  ingredient: { badge: 'ING', tone: 'good' },
  service: { badge: 'SERV', tone: 'special' },
}
const TYPE_FILTERS = [
  { value: 'product', label: 'Productos' },
  { value: 'ingredient', label: 'Ingredientes' },
  { value: 'service', label: 'Servicios' },
]

/**
 * A function rather than a constant, because the order button needs a handler from the component.
 * Titles must be unique: the column menu uses them as keys and to remember what is hidden.
 */
const columnsWith = (onOrder: (item: InventoryItem) => void): Column<InventoryItem>[] => [
  {
    title: 'Producto',
    cell: ({ type, name }) => (
      <span className="flex flex-wrap items-baseline gap-x-2">
        {/* The panel's own colour keeps the badge readable in a tinted row. */}
        <span className="grid min-w-15 shrink-0 rounded-full bg-panel *:justify-center">
          <Badge tone={TYPES[type]?.tone}>{TYPES[type]?.badge}</Badge>
        </span>
        {/* With large letters the name moves below the badge. */}
        <span className="min-w-[7ch] flex-1">{name}</span>
      </span>
    ),
  },
  {
    title: 'Stock',
    isNumber: true,
    isMain: true,
    // Products and services come with a null unit, so only ingredients go through `withUnit`.
    // Services and products sold without counting have a null shortage and get no mark, even where
    // their stock shows as 0.
    cell: ({ type, stock, unit, shortage }) => (
      <>
        <ShortageMark of={shortage} />
        {/* Products show decimals, as the till does: half a kilo may be left. */}
        {type === 'ingredient' ? withUnit(stock, unit) : formatShortAmount(stock)}
      </>
    ),
  },
  {
    title: 'Pedido',
    isNumber: true,
    isMain: true,
    cell: (item) => (
      <Button look="quiet" size="small" className="max-sm:px-2.5" onClick={() => onOrder(item)}>
        + Pedido
      </Button>
    ),
  },
]

export function InventoryStockTable({ dashboard, dialogs }: InventorySectionProps) {
  const { store, access } = dashboard
  // One read serves the table, the export and the decision whether to offer a search. Until it has
  // data, the export button is disabled.
  const stock = useStock(store.id)
  const list = useListAddress('stock', { filters: { search: '', type: '', order: '', size: '' } })
  // A search text that is already set keeps the search field on screen even for a short list;
  // otherwise rows would be filtered with no way to clear it. With no order chosen, `arrangeItems`
  // sorts by name, and each size other than "50" means 20 rows.
  const { search, type, order, size } = list.filters
  // Holds the titles that are hidden, not those shown, so a column added later starts out visible.
  // The menu goes through the full `columns`, so a hidden one can be ticked again; only the table
  // gets the filtered list.
  const [hidden, setHidden] = useState<string[]>([])
  const columns = columnsWith((item) => dashboard.dialogs.open('addToShoppingList', item))
  // `as const` keeps the literal types, which the button's `look` and `size` need when this is
  // spread.
  const quiet = { look: 'quiet', size: 'small' } as const

  return (
    <section className="grid grid-cols-1 gap-3">
      <div>
        <h2 className="text-section">📦 Productos terminados</h2>
        <p className="text-note text-soft">
          Vista rápida de productos, ingredientes y servicios con stock.
        </p>
      </div>
      <ToolRow>
        <Button {...quiet} onClick={() => dialogs.open('fullInventory')}>
          Inventario completo
        </Button>
        <Button
          {...quiet}
          disabled={!stock.data}
          onClick={() =>
            void runExport({
              // The `!` holds because the button is disabled without data. Being async, the
              // function turns an error thrown by the export into a rejection for `runExport`. The
              // file gets the whole stock, whatever filters, search or hidden columns the table
              // has.
              write: async () => exportInventoryCsv(store, stock.data!),
              failure: 'No se pudo exportar CSV',
            })
          }
        >
          Exportar CSV
        </Button>
        <Button
          {...quiet}
          disabled={!access.canManageInventory}
          onClick={() => dashboard.dialogs.open('giftLoss')}
        >
          🎁 Regalos/Pérdidas
        </Button>
        <LatePopover
          label="Visibilidad de columnas"
          trigger={<Button {...quiet}>⚙️ Columnas</Button>}
        >
          {() => (
            <>
              <h3 className="font-semibold">Visibilidad de columnas</h3>
              {columns.map(({ title }) => (
                <Checkbox
                  key={title}
                  label={title}
                  checked={!hidden.includes(title)}
                  onChange={(isShown) =>
                    setHidden(isShown ? hidden.filter((one) => one !== title) : [...hidden, title])
                  }
                />
              ))}
            </>
          )}
        </LatePopover>
        <ShoppingListButtons dashboard={dashboard} />
      </ToolRow>
      {(search !== '' || (stock.data && needsSearch(stock.data))) && (
        <SearchField label="Buscar en el inventario" {...list.filter('search')} />
      )}
      <div className="flex flex-wrap gap-2">
        <FilterChoice label="Tipo" options={TYPE_FILTERS} {...list.filter('type')} />
        <FilterChoice
          label="Orden"
          allLabel="Nombre A-Z"
          options={STOCK_ORDERS}
          {...list.filter('order')}
        />
        <FilterChoice
          label="Filas"
          allLabel="20/pág"
          options={[{ value: '50', label: '50/pág' }]}
          {...list.filter('size')}
        />
      </div>
      <DataTable
        label="Stock"
        read={partOf(stock, ({ products, ingredients }) =>
          arrangeItems(inventoryItemsOf(products, ingredients), type, order),
        )}
        skeleton={<Card className="text-center text-soft">Cargando inventario...</Card>}
        failure={STOCK_FAILURE}
        empty="No hay artículos en el inventario."
        columns={columns.filter(({ title }) => !hidden.includes(title))}
        keeps={stockSearch(search)}
        keyOf={(item) => `${item.type}:${item.id}`}
        tintOf={({ shortage }) => shortage}
        list={{ ...list, limit: size === '50' ? 50 : 20 }}
      />
    </section>
  )
}
