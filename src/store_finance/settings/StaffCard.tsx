/*
 * Shows a card whose button opens a dialog for the store's roles and staff. The dialog's code is a
 * dynamic import, and the dialog gets its controls from the pile and the store's id from this
 * card.
 */
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { WireId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { TitledCard } from '@/ui/TitledCard'

const StoreRolesModal = lazyPart(() =>
  import('../roles/StoreRolesModal').then((m) => m.StoreRolesModal),
)

export function StaffCard({ storeId }: { storeId: WireId }) {
  // The key names the dialog for both open and PiledDialog, so the two must match; void means that
  // it opens without data.
  const dialogs = useDialogPile<{ roles: void }>()
  return (
    <TitledCard
      title="Roles y Staff de tienda"
      note="Define roles internos para tu tienda y qué usuarios forman parte del staff. Aquí podrás conectar permisos con caja y billetera de la tienda."
    >
      <Button look="quiet" onClick={() => dialogs.open('roles')}>
        Gestionar Roles / Staff…
      </Button>
      <PiledDialog of={dialogs} name="roles">
        {(control) => <StoreRolesModal {...control} storeId={storeId} />}
      </PiledDialog>
    </TitledCard>
  )
}
