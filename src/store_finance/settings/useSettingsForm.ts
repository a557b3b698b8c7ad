import { useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { OwnedStore, Store, StoreSettingsUpdate } from '@/store/records'
import { storeBrandingQuery } from '@/store/storeBranding'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { checkSettings, settingsUpdateOf, settingsValuesOf } from './settingsValues'

/** The store with an update laid over it, as the back end does. */
const updated = (
  store: Store,
  { settings_patch, location_patch, ...fields }: StoreSettingsUpdate,
): Store => ({
  ...store,
  ...fields,
  settings: { ...store.settings, ...settings_patch },
  location: { ...store.location, ...location_patch },
})

/** Changes a store. It shows the change at once, so that a next save can't send the old values back. */
export function useStoreUpdate(store: Store, texts: { success: string; failure: string }) {
  const queryClient = useQueryClient()
  const { queryKey } = storeQueries.owner(store.slug)
  return useWrite({
    ...texts,
    send: (update: StoreSettingsUpdate) =>
      http.patch(apiPath`/api/store/${store.id}/settings`, update),
    refreshes: [
      queryKey,
      storeQueries.loyalty(store.id).queryKey,
      storeBrandingQuery(store.slug).queryKey,
      catalogueOf(store.slug),
    ],
    onSuccess: (_, update) =>
      queryClient.setQueryData(queryKey, (owned?: OwnedStore) =>
        owned?.store ? { ...owned, store: updated(owned.store, update) } : owned,
      ),
  })
}

export function useSettingsForm(store: Store) {
  const save = useStoreUpdate(store, {
    success: 'Configuración actualizada',
    failure: 'Error al actualizar configuración de tienda',
  })
  return useForm({
    initial: settingsValuesOf(store),
    check: checkSettings,
    // The call carries every field. The untouched ones are read anew, or they would undo what
    // somebody else has saved since this screen was opened.
    send: async (_, changes) => {
      const owned = await readNow(storeQueries.owner(store.slug)).catch(() => null)
      const current = owned?.store ?? store
      return save.run(settingsUpdateOf({ ...settingsValuesOf(current), ...changes }, current))
    },
  })
}

export interface SettingsCardProps {
  form: ReturnType<typeof useSettingsForm>
}
