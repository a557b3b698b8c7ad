/*
 * Holds the writes for product categories: create, update, delete and save the order, with the
 * conversions between stored categories, typed texts and request bodies. Updates and reordering
 * first read the stored categories and lay the user's typed fields over them, so a colleague's
 * change to an untouched field isn't overwritten by an old screen. Each write names the reads to
 * refresh afterwards.
 */
import { apiPath, http } from '@/core/net/http'
import { wholeNumberOf } from '@/core/typedNumbers'
import { sameId, type WireId } from '@/core/wire'
import { orFoundAsNewIn } from '@/core/writes/orFoundAsNew'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { ProductCategory, Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { readsOfProducts } from '../productWrites'
import type { CategoryBody } from '../records'

export const NAME_MISSING = 'El nombre de la categoría es obligatorio'

/** A category's fields as typed. */
export interface CategoryTexts {
  name: string
  sortOrder: string
}

export interface CategoryDraftRow extends CategoryTexts {
  id: WireId
  /** Only the fields that were typed, or changed by moving the row. */
  typed: Partial<CategoryTexts>
}

/**
 * The order goes through `wholeNumberOf` here and again in `bodyOf`, so an untouched number is
 * converted the same way in both directions.
 */
export const textsOf = ({ name, sort_order }: ProductCategory): CategoryTexts => ({
  name,
  sortOrder: String(wholeNumberOf(sort_order)),
})

/** Name and place are sent together, so a field that wasn't typed is sent as it is stored now. */
async function bodiesNow({ slug }: Store, rows: CategoryDraftRow[]) {
  const { categories = [] } = await storedNow(storeQueries.owner(slug))
  return rows.map(({ typed, ...row }) => {
    const today = categories.find(({ id }) => sameId(id, row.id))
    // Later spreads win: screen, then stored, then typed. If the row shows "Pan" and 2, the user
    // typed "Panes" and the stored order is now 5, then "Panes" and 5 are sent. A category that is
    // no longer stored falls back to the screen's values.
    return { id: row.id, body: bodyOf({ ...row, ...(today && textsOf(today)), ...typed }) }
  })
}

export const bodyOf = ({ name, sortOrder }: CategoryTexts): CategoryBody => ({
  name: name.trim(),
  sort_order: wholeNumberOf(sortOrder),
})

const readsOfCategories = ({ slug }: Store) =>
  [storeQueries.owner(slug).queryKey, catalogueOf(slug)] as const

/** The fields of a new category. They are emptied once it is created. */
export function useNewCategoryForm(store: Store, onCreated?: () => void) {
  const create = useWrite({
    // The name passed for the lookup is the trimmed one, as it is sent.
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
      // A failed creation returns before the reset, so the typed texts stay for another try.
      // `onCreated` runs after the reset.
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
      orSentAgain(async () => {
        // The body is built inside the callback, so each call of it starts from the categories
        // stored at that moment. One row in gives one body out, hence `now!`.
        const [now] = await bodiesNow(store, [row])
        return http.patch(apiPath`/api/store/${store.id}/category/${row.id}`, now!.body)
      }),
    // Ties a running write to its row, so that `isRunningFor` marks one button as busy.
    rowOf: ({ id }) => id,
    refreshes: readsOfCategories(store),
    success: 'Categoría actualizada',
    failure: 'Error al actualizar categoría',
  })

/**
 * Products are refreshed too, because those of a deleted category lose it.
 */
export const useDeleteCategory = (store: Store) =>
  useWrite({
    send: (id: WireId) =>
      orSentAgain(() => http.delete(apiPath`/api/store/${store.id}/category/${id}`)),
    rowOf: (id) => id,
    refreshes: [storeQueries.owner(store.slug).queryKey, ...readsOfProducts(store)],
    success: 'Categoría eliminada',
    failure: 'Error al eliminar categoría',
  })

export const useSaveCategoryOrder = (store: Store) =>
  useWrite({
    // The requests go out together, one per row, and one failure fails the whole write without
    // undoing the rest. Each body holds a final position, not a shift, so sending it again gives
    // the same order.
    send: (rows: CategoryDraftRow[]) =>
      orSentAgain(async () =>
        Promise.all(
          (await bodiesNow(store, rows)).map(({ id, body }) =>
            http.patch(apiPath`/api/store/${store.id}/categories/${id}`, body),
          ),
        ),
      ),
    refreshes: readsOfCategories(store),
    success: 'Orden de categorías actualizado',
    failure: 'No se pudo actualizar el orden',
  })
