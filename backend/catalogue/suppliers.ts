/*
 * Keeps each store's suppliers and lets staff list, add and edit them. Every lookup goes through
 * the store's own suppliers, so an id from another store is not found. Purchases and shopping
 * lists use the same lookup to check the suppliers they are given.
 */
import { randomUUID } from 'node:crypto'
import { sameId, type WireId } from '@/core/wire'
import { hasInventoryManage } from '@/store/people/staffRights'
import type { Supplier, SupplierFields } from '@/store/stock/purchaseRecords'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { seedSuppliers } from './purchaseSeed.ts'

export interface StoredSupplier extends Supplier {
  store_id: WireId
}

export interface SuppliersState {
  suppliers: StoredSupplier[]
}

declare module '../server/world.ts' {
  interface World extends SuppliersState {}
}

export const suppliersState = (): SuppliersState => ({ suppliers: seedSuppliers() })

const suppliersOf = (world: World, storeId: WireId) => ofStore(world.suppliers, storeId)

/**
 * Returns the stored object itself, not a copy, and the edit route depends on that to change it in
 * place.
 */
export const supplierIn = (world: World, storeId: WireId, id: WireId) =>
  suppliersOf(world, storeId).find((supplier) => sameId(supplier.id, id)) ??
  refuse(404, 'Proveedor no encontrado')

/** A supplier's fields. Those that the body leaves out are cleared. */
function contactOf({ name, contact_name, phone, email, address }: SupplierFields) {
  // A name of only spaces is refused too, but an accepted name is stored as typed, without
  // trimming.
  if (!name?.trim()) return refuse(400, 'El nombre del proveedor es obligatorio')
  return { name, contact_name, phone, email, address }
}

export const suppliers: Family = {
  state: suppliersState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/suppliers', (req, res) => {
      backend.staffOf(req, req.params.id)
      res.json(suppliersOf(world, req.params.id))
    })

    router.post('/store/:id/suppliers', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const { id: store_id } = backend.storeOf(req.params.id)
      const { tax_id, ...fields } = req.body as SupplierFields
      // The tax id must be unique within one store only, and the comparison is exact, so the same
      // number with hyphens counts as another. Suppliers without one are never compared.
      if (tax_id && suppliersOf(world, store_id).some((known) => known.tax_id === tax_id)) {
        return refuse(409, 'Ya existe un proveedor con ese RIF')
      }
      const supplier = { id: randomUUID(), store_id, tax_id, ...contactOf(fields) }
      world.suppliers.push(supplier)
      res.json(supplier)
    })

    router.patch('/store/:id/suppliers/:supplierId', (req, res) => {
      backend.staffOf(req, req.params.id, hasInventoryManage)
      const supplier = supplierIn(world, req.params.id, req.params.supplierId)
      // `contactOf` returns every contact field, undefined when left out, and `Object.assign`
      // copies those undefined values over the old ones. It returns no tax id, so an edit can't
      // change that, nor the supplier's id or store.
      res.json(Object.assign(supplier, contactOf(req.body as SupplierFields)))
    })
  },
}
