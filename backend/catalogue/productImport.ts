/*
 * Takes the rows of an imported product list into a store, one after another, and counts what
 * became of each. A row is matched to a product first; then fieldsOf turns it into product fields,
 * which may add a category on the way. Later rows see what earlier ones added.
 */
import { randomUUID } from 'node:crypto'
import type { ImportAnswer, ProductImport, ProductImportRow } from '@/catalogue/records'
import { sameId } from '@/core/wire'
import type { Product } from '@/store/records'
import type { Family } from '../server/backend.ts'
import type { StoredStore } from '../server/world.ts'
import { tellOfLowerPrice } from '../store/tellJointOwners.ts'
import { addCategory } from './categories.ts'
import { managedStore, putFirst } from './products.ts'

/** The category of a row. Its name counts before its id, as people change the name in a spreadsheet. */
function categoryOf(store: StoredStore, { category_id, category_name: name }: ProductImportRow) {
  if (!name) return store.categories.find(({ id }) => sameId(id, category_id))
  // Upper and lower case don't matter, so «Panes» and «panes» share a category. A new one gets the
  // number of existing categories as its sort_order.
  return (
    store.categories.find((category) => category.name.toLowerCase() === name.toLowerCase()) ??
    addCategory(store, { name, sort_order: store.categories.length })
  )
}

/** The fields that a row changes. Those that it leaves out stay as they are. */
function fieldsOf(store: StoredStore, row: ProductImportRow): Partial<Product> {
  // The id and the category's name are taken out here, so that spreading the rest can't replace a
  // product's id.
  const { id: _, category_id: __, category_name: ___, product_type, ...fields } = row
  const category = categoryOf(store, row)
  return {
    ...fields,
    ...(product_type && { product_type: product_type === 'service' ? 'service' : 'product' }),
    ...(category && { category_id: category.id }),
  }
}

export const productImport: Family = {
  routes(router, backend) {
    router.post('/store/:id/products/bulk', (req, res) => {
      const store = managedStore(backend, req, req.params.id)
      const { products: rows, strategy } = req.body as ProductImport
      const stats = { created: 0, updated: 0, ignored: 0 }
      for (const row of rows) {
        // The id counts before the SKU. An empty SKU matches nothing; otherwise all products
        // without one would look alike.
        const known =
          store.products.find(({ id }) => sameId(id, row.id)) ??
          store.products.find(({ sku }) => sku && sku === row.sku)
        if (known && strategy === 'update') {
          // Object.assign changes the product in place, so the old price has to be copied first
          // for the comparison.
          const before = { ...known }
          Object.assign(known, fieldsOf(store, row))
          tellOfLowerPrice(backend, store, before, known, backend.userOf(req))
          if (row.image_url) putFirst(known, row.image_url)
          stats.updated++
        } else if (!known && row.name) {
          // The stock of 0 stands before the row's fields, so a stock in the row wins.
          store.products.push({
            id: randomUUID(),
            name: row.name,
            stock: 0,
            ...fieldsOf(store, row),
          })
          stats.created++
        } else stats.ignored++
      }
      res.json({ stats } satisfies ImportAnswer)
    })
  },
}
