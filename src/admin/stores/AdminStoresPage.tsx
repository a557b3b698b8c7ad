/*
 * Lists the platform's stores and opens the dialogs that create a store or change its settings.
 * The page owns the store query and the pile of dialogs; the cards only report which store was
 * pressed. That store travels through the pile to the settings dialog, so the page keeps no
 * selection of its own.
 */
import { useQuery } from '@tanstack/react-query'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { useRowsInTurn } from '@/ui/lists/useRowsInTurn'
import { consoleLists } from '../queries'
import { SectionHead } from '../shared/SectionHead'
import { StoreCard } from './StoreCard'
import { StorePlansCard } from './StorePlansCard'

/**
 * The dialog's code is fetched by a dynamic import, apart from the page's own. A static import of
 * the same module elsewhere could undo that split.
 */
const CreateStoreModal = lazyPart(() =>
  import('./CreateStoreModal').then((m) => m.CreateStoreModal),
)
const StoreSettingsModal = lazyPart(() =>
  import('./StoreSettingsModal').then((m) => m.StoreSettingsModal),
)

/** A component of its own, so that opening a dialog doesn't draw thousands of cards again. */
function StoreCards({ stores, onOpen }: { stores: Store[]; onOpen: (store: Store) => void }) {
  return (
    <ul aria-label="Tiendas" className="grid gap-3 md:grid-cols-2 xl:grid-cols-3">
      {useRowsInTurn(stores).map((store) => (
        <StoreCard key={store.id} store={store} onOpen={() => onOpen(store)} />
      ))}
    </ul>
  )
}

/** All stores of the platform, and the plans for new ones. */
export function AdminStoresPage() {
  const stores = useQuery(consoleLists.stores)
  // Maps each dialog's name to the value it is opened with. Settings needs the store, while create
  // carries only the time of the press, which its dialog isn't given.
  const dialogs = useDialogPile<{ create: { at: number }; settings: Store }>()
  const { open } = dialogs
  const openSettings = (store: Store) => open('settings', store)
  return (
    <>
      <SectionHead title="Gestión de Tiendas">
        <Button onClick={() => open('create', { at: Date.now() })}>Crear tienda</Button>
      </SectionHead>
      <div className="mb-6">
        <StorePlansCard />
      </div>
      <Loaded read={stores} failure="Error al cargar tiendas.">
        {(all) =>
          all.length === 0 ? (
            <NoRows>No hay tiendas configuradas.</NoRows>
          ) : (
            <StoreCards stores={all} onOpen={openSettings} />
          )
        }
      </Loaded>
      <PiledDialog of={dialogs} name="create">
        {(control) => <CreateStoreModal {...control} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="settings">
        {(control, store) => <StoreSettingsModal {...control} store={store} />}
      </PiledDialog>
    </>
  )
}
