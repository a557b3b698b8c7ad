/*
 * Shows a store's whole inventory in a dialog, as two tables that take turns. `InventoryModal`
 * reads the stock, and `Tables` gets the lists from `Loaded`, so it can count and search them at
 * once. The chosen table and the search text are state of `Tables`, while open cells and saves
 * belong to the corrections, which the column builders pass on to their cells.
 */
import { useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { DashboardTabProps } from '@/store/dashboard'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { SearchField } from '@/ui/fields/SearchField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { DataTable } from '@/ui/lists/DataTable'
import { atHand, Loaded } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { ingredientColumns, productColumns } from './stockColumns'
import { needsSearch, shortageOf, stockSearch } from './stockRows'
import { useCorrections } from './useCorrections'
import { type Stock, STOCK_FAILURE, useStock } from './useStock'

/**
 * The id alone is enough as a key, since each table holds one kind of row. The tint follows
 * `shortageOf`, so an override above zero counts before the real stock.
 */
const rowLook = {
  keyOf: (row: Ingredient) => row.id,
  tintOf: shortageOf,
}

export function InventoryModal({ dashboard, ...control }: DashboardTabProps & DialogControl) {
  const stock = useStock(dashboard.store.id)
  return (
    <Dialog
      {...control}
      width="sheet"
      title="Inventario completo"
      note={
        <span className="max-sm:hidden">
          Control de ingredientes internos y productos para la venta. Stock real y override para
          emergencias.
        </span>
      }
    >
      <Loaded read={stock} failure={STOCK_FAILURE}>
        {(lists) => <Tables {...lists} dashboard={dashboard} />}
      </Loaded>
    </Dialog>
  )
}

function Tables({ dashboard, ingredients, products }: DashboardTabProps & Stock) {
  const [shown, setShown] = useState<keyof Stock>('ingredients')
  // One text serves both tables, so a search stays when the other one is chosen. The field's limit
  // also counts both lists: 30 ingredients and 25 products make 55, which is over 50, so it shows
  // for either table.
  const [search, setSearch] = useState('')
  // Each kind has its own request path and its own cached list to change after a save. Both hooks
  // run whichever table is shown, as hooks can't depend on a condition.
  const ofIngredients = useCorrections(dashboard, 'ingredient')
  const ofProducts = useCorrections(dashboard, 'product')
  return (
    // The rows scroll below their titles, and narrower cells make room for nine columns.
    <div className="grid grid-cols-1 gap-4 md:[&_:is(td,th)]:px-2.5 [&_[role=group]]:max-h-[62dvh]">
      <SegmentedChoice
        isLabelHidden
        label="Tabla"
        className="max-w-md max-sm:text-note"
        value={shown}
        onChange={setShown}
        options={[
          { value: 'ingredients', label: `Ingredientes (${ingredients.length})` },
          { value: 'products', label: `Stock de productos (${products.length})` },
        ]}
      />
      {needsSearch({ ingredients, products }) && (
        <SearchField label="Buscar en el inventario" value={search} onChange={setSearch} />
      )}
      {shown === 'ingredients' ? (
        <DataTable
          {...rowLook}
          keeps={stockSearch(search)}
          key="ingredients"
          label="Ingredientes"
          read={atHand(ingredients)}
          columns={ingredientColumns(dashboard, ofIngredients)}
          empty="Aún no tienes ingredientes registrados."
        />
      ) : (
        <DataTable
          {...rowLook}
          keeps={stockSearch(search)}
          key="products"
          label="Stock de productos"
          read={atHand(products)}
          columns={productColumns(dashboard, ofProducts)}
          empty="Aún no tienes productos registrados."
        />
      )}
    </div>
  )
}
