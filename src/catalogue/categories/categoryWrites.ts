import { apiPath, http } from '@/core/net/http'
import { wholeNumberOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import { orFoundAsNewIn } from '@/core/writes/orFoundAsNew'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { readsOfProducts } from '../productWrites'
import type { CategoryBody } from '../records'

export const NAME_MISSING = 'El nombre de la categoría es obligatorio'

/** A category's fields as they are typed. */
export interface CategoryTexts {
  name: string
  sortOrder: string
}

export interface CategoryDraftRow extends CategoryTexts {
  id: WireId
}

export const bodyOf = ({ name, sortOrder }: CategoryTexts): CategoryBody => ({
  name: name.trim(),
  sort_order: wholeNumberOf(sortOrder),
})

const readsOfCategories = ({ slug }: Store) =>
  [storeQueries.owner(slug).queryKey, catalogueOf(slug)] as const

/** The fields of a new category, which start anew once it is created. */
export function useNewCategoryForm(store: Store, onCreated?: () => void) {
  const create = useWrite({
    send: (texts: CategoryTexts) =>
      orFoundAsNewIn(
        http.post<unknown>(apiPath`/api/store/${store.id}/category`, bodyOf(texts)),
        bodyOf(texts).name,
        storeQueries.owner(store.slug),
        ({ categories }) => categories ?? [],
      ),
    refreshes: readsOfCategories(store),
    success: 'Categoría creada',
    failure: 'Error al crear categoría',
  })
  const form = useForm({
    initial: { name: '', sortOrder: '0' },
    dropsWork: true,
    check: ({ name }) => ({ name: !name.trim() && NAME_MISSING }),
    send: async (texts): Promise<boolean> => {
      if (!(await create.run(texts))) return false
      form.reset()
      onCreated?.()
      return true
    },
  })
  return form
}

export const useUpdateCategory = (store: Store) =>
  useWrite({
    send: (row: CategoryDraftRow) =>
      http.patch<unknown>(apiPath`/api/store/${store.id}/category/${row.id}`, bodyOf(row)),
    rowOf: ({ id }) => id,
    refreshes: readsOfCategories(store),
    success: 'Categoría actualizada',
    failure: 'Error al actualizar categoría',
  })

export const useDeleteCategory = (store: Store) =>
  useWrite({
    send: (id: WireId) => http.delete<unknown>(apiPath`/api/store/${store.id}/category/${id}`),
    refreshes: [storeQueries.owner(store.slug).queryKey, ...readsOfProducts(store)],
    success: 'Categoría eliminada',
    failure: 'Error al eliminar categoría',
  })

export const useSaveCategoryOrder = (store: Store) =>
  useWrite({
    send: (rows: CategoryDraftRow[]) =>
      Promise.all(
        rows.map((row) =>
          http.patch<unknown>(apiPath`/api/store/${store.id}/categories/${row.id}`, bodyOf(row)),
        ),
      ),
    refreshes: readsOfCategories(store),
    success: 'Orden de categorías actualizado',
    failure: 'No se pudo actualizar el orden',
  })
