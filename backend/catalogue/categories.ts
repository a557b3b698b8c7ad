/*
 * Adds, changes and removes the categories of a store. Adding and changing both end in put, which
 * checks the name and keeps the store's list in order. Products refer to a category by id, so a
 * removal also has to clear that id from them.
 */
import { randomUUID } from 'node:crypto'
import type { CategoryBody } from '@/catalogue/records'
import { sameId } from '@/core/wire'
import type { ProductCategory } from '@/store/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'
import { managedStore } from './products.ts'

function put(store: StoredStore, category: ProductCategory, { name, sort_order }: CategoryBody) {
  if (!name?.trim()) return refuse(400, 'El nombre de la categoría es obligatorio')
  Object.assign(category, { name, sort_order })
  // The Set compares objects by identity: a new category joins the list, and one that is already
  // there isn't doubled. A missing sort_order counts as 0, and equal ones keep their present
  // order.
  store.categories = [...new Set([...store.categories, category])].toSorted(
    (a, b) => (a.sort_order ?? 0) - (b.sort_order ?? 0),
  )
  return category
}

/**
 * The blank name never reaches the store, as put refuses an empty one before it touches the list.
 */
export const addCategory = (store: StoredStore, body: CategoryBody): ProductCategory =>
  put(store, { id: randomUUID(), name: '' }, body)

const categoryIn = (store: StoredStore, id: string) =>
  store.categories.find((one) => sameId(one.id, id)) ?? refuse(404, 'Categoría no encontrada')

export const categories: Family = {
  routes(router, backend) {
    router.post('/store/:id/category', (req, res) => {
      res.json(addCategory(managedStore(backend, req, req.params.id), req.body as CategoryBody))
    })
    router.patch(['/store/:id/category/:cid', '/store/:id/categories/:cid'], (req, res) => {
      const store = managedStore(backend, req, String(req.params.id))
      res.json(put(store, categoryIn(store, String(req.params.cid)), req.body as CategoryBody))
    })
    router.delete('/store/:id/category/:cid', (req, res) => {
      const store = managedStore(backend, req, req.params.id)
      const gone = categoryIn(store, req.params.cid)
      store.categories = store.categories.filter((one) => one !== gone)
      for (const product of store.products) {
        if (sameId(product.category_id, gone.id)) product.category_id = null
      }
      res.json({ success: true })
    })
  },
}
