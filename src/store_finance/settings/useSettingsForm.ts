import { useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { isSame } from '@/core/writes/useForm'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { OwnedStore, Store, StoreSettingsUpdate } from '@/store/records'
import { storeBrandingQuery } from '@/store/storeBranding'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { checkSettings, settingsUpdateOf, settingsValuesOf } from './settingsValues'

/** The store after an update, merged as the back end does it. */
const updated = (
  store: Store,
  { settings_patch, location_patch, ...fields }: StoreSettingsUpdate,
): Store => ({
  ...store,
  ...fields,
  settings: { ...store.settings, ...settings_patch },
  location: { ...store.location, ...location_patch },
})

/** For unchanged fields too, a function of the stored store, so that no colleague's change is undone. */
type Change = StoreSettingsUpdate | ((today: Store) => StoreSettingsUpdate)

/** Changes a store. The change shows at once, so that the next save doesn't send the old values. */
export function useStoreUpdate(store: Store, texts: { success: string; failure: string }) {
  const queryClient = useQueryClient()
  const query = storeQueries.owner(store.slug)
  const { queryKey } = query
  return useWrite({
    ...texts,
    send: async (change: Change) => {
      const readToday = async () => (await storedNow(query)).store ?? store
      const update = typeof change === 'function' ? change(await readToday()) : change
      // After a lost answer the store is read again: a new bank account may be in force already.
      await orFoundInPlace(
        http.patch<unknown>(apiPath`/api/store/${store.id}/settings`, update),
        async () => {
          const now = await readToday()
          return isSame(updated(now, update), now)
        },
      )
      return update
    },
    refreshes: [
      queryKey,
      storeQueries.loyalty(store.id).queryKey,
      storeBrandingQuery(store.slug).queryKey,
      catalogueOf(store.slug),
    ],
    onSuccess: (update) =>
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
  return useKeptForm({
    keptAs: `store-settings:${store.id}`,
    lastsMs: AN_HOUR_MS,
    initial: settingsValuesOf(store),
    check: checkSettings,
    send: (_, changes) =>
      save.run((today) => settingsUpdateOf({ ...settingsValuesOf(today), ...changes }, today)),
  })
}

export interface SettingsCardProps {
  form: ReturnType<typeof useSettingsForm>
}
