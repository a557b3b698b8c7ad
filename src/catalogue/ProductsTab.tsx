/*
 * Shows a store's products as a searchable, sortable table, with ways to add, edit, duplicate,
 * import, export and bulk delete them. Search text, category and sort come from the list address;
 * the rows are filtered here from the full product read, and the same filtered rows feed the
 * table, the counter and the export buttons. Ticking is separate local state shared by the table
 * and the bulk delete: while it is on, the other tools and opening a row are switched off. Actions
 * that change products are offered if the user may manage inventory.
 */
import { useQuery } from '@tanstack/react-query'
import { Copy, Pencil, Tags, Upload } from 'lucide-react'
import { useState } from 'react'
import { useListAddress } from '@/core/links/useListAddress'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { sameId } from '@/core/wire'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { DashboardTabProps } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import type { Product } from '@/store/records'
import { Button } from '@/ui/Button'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { DataTable } from '@/ui/lists/DataTable'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { partOf } from '@/ui/lists/Loaded'
import { TabTitle } from '@/ui/TabTitle'
import { ToolRow } from '@/ui/ToolRow'
import { useEditProduct } from './editor/useEditProduct'
import { BulkDelete, type Ticked } from './products/BulkDelete'
import { ExportButtons } from './products/ExportButtons'
import { buildFilteredProducts } from './products/filteredProducts'
import { productColumns } from './products/productColumns'
import { useDuplicateProduct } from './productWrites'

/**
 * The modal's code is fetched through a dynamic import, and `then` picks its named export.
 */
const ProductsCsvImportModal = lazyPart(() =>
  import('./products/ProductsCsvImportModal').then((m) => m.ProductsCsvImportModal),
)

/**
 * Used while the address holds no sort of its own.
 */
const BY_NAME = { key: 'name', isDescending: false }

export function ProductsTab({ dashboard }: DashboardTabProps) {
  const { store, categories, access } = dashboard
  const products = useQuery(productQueries.full(store.id))
  const list = useListAddress('products', { filters: { search: '', category: '' } })
  const dialogs = useDialogPile<{ import: void }>()
  // Null means that no selection is going on. Any other value puts the table in selection mode and
  // hides the category, import and export buttons.
  const [ticked, setTicked] = useState<Ticked>(null)
  const edit = useEditProduct(dashboard)
  // One write serves all rows, so while a copy is running the duplicate button of each row is
  // disabled and relabelled.
  const duplicate = useDuplicateProduct(store)

  const sort = list.sort ?? BY_NAME
  // Counts the products before filtering, and is 0 until they are read. The table uses it to tell
  // "nothing matches" from "no products yet".
  const total = products.data?.length ?? 0
  // The address may still name a category that was deleted.
  const category = categories.some(({ id }) => sameId(id, list.filters.category))
    ? list.filters.category
    : ''
  // `category` has to come after the spread, or a deleted category from the address would filter
  // out the rows while the field shows all categories.
  const shown = buildFilteredProducts(products.data ?? [], { ...list.filters, category, sort })

  // `duplicate.open` is set when a copy was asked for but no answer came. The button stays
  // disabled then, because the copy may exist already and another press could make a second one.
  const actionsOf = (product: Product) => (
    <>
      <IconButton isPlain label="Editar" icon={<Pencil />} onClick={() => edit(product)} />
      <IconButton
        isPlain
        label={duplicate.isRunning ? 'Duplicando…' : 'Duplicar'}
        icon={<Copy />}
        disabled={duplicate.isRunning || duplicate.open !== undefined}
        onClick={() => duplicate.run({ id: product.id, name: product.name })}
      />
    </>
  )

  // With 40 products of which 3 match, the note reads "3 de 40" and the table gets a total of 3,
  // so its count follows the filtered rows.
  return (
    <div className="grid grid-cols-1 gap-3">
      <TabTitle title="Productos">
        {access.canManageInventory && (
          <Button onClick={() => dashboard.dialogs.open('productEditor', { mode: 'create' })}>
            + Nuevo producto
          </Button>
        )}
      </TabTitle>
      <div className="grid grid-cols-[minmax(0,1fr)_fit-content(45%)] gap-2">
        <SearchField label="Buscar por nombre o descripción" {...list.filter('search')} />
        <FilterChoice
          label="Categoría"
          allLabel="Todas las categorías"
          className="min-w-0"
          options={categories.map(({ id, name }) => ({ value: String(id), label: name }))}
          {...list.filter('category')}
          value={category}
        />
      </div>
      <ToolRow>
        {!ticked && (
          <>
            {access.canManageInventory && (
              <>
                <Button
                  look="quiet"
                  size="small"
                  icon={<Tags />}
                  onClick={() => dashboard.dialogs.open('categoryManager')}
                >
                  Categorías
                </Button>
                <Button
                  look="quiet"
                  size="small"
                  icon={<Upload />}
                  onClick={() => dialogs.open('import')}
                >
                  Importar CSV
                </Button>
              </>
            )}
            <ExportButtons {...{ dashboard, shown }} products={products.data} />
          </>
        )}
        {access.canManageInventory && (
          <BulkDelete {...{ store, ticked }} products={products.data ?? []} onChange={setTicked} />
        )}
      </ToolRow>
      <OpenOutcome of={duplicate}>
        {({ name }) => `La copia de ${name} se pidió, pero no llegó la respuesta.`}
      </OpenOutcome>
      {shown.length > 0 && (
        <p className="-mb-1 text-note text-soft">
          Mostrando {shown.length} de {total} producto(s).
        </p>
      )}
      <DataTable
        label="Productos"
        read={partOf(products, () => shown)}
        failure="No se pudieron cargar los productos"
        empty={
          total > 0
            ? 'No se encontraron productos con los filtros aplicados.'
            : 'Aún no tienes productos configurados.'
        }
        list={{
          ...list,
          total: shown.length,
          sort,
          // When the table hands over no sort, the present column is kept and turned ascending:
          // name descending becomes name ascending, not an unsorted list.
          setSort: (next) => list.setSort(next ?? { ...sort, isDescending: false }),
        }}
        columns={productColumns(dashboard)}
        keyOf={({ id }) => String(id)}
        selection={ticked ? { keys: ticked, onChange: setTicked } : undefined}
        onOpen={access.canManageInventory && !ticked ? edit : undefined}
        actions={access.canManageInventory ? actionsOf : undefined}
      />
      <PiledDialog of={dialogs} name="import">
        {(control) => <ProductsCsvImportModal {...control} store={store} />}
      </PiledDialog>
    </div>
  )
}
