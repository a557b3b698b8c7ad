/*
 * Mounts the dialogs that any dashboard tab can open by name. A tab calls dashboard.dialogs.open
 * with a name; the PiledDialog of that name then hands its control props and payload to the
 * matching component. The components are loaded through dynamic imports, which keeps their code
 * out of the dashboard's first load.
 */
import type { ComponentType } from 'react'
import { PiledDialog } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import type { DashboardDialogProps, DashboardDialogs, DashboardTabProps } from '@/store/dashboard'

type DialogName = keyof DashboardDialogs

/**
 * The mapped type demands an entry for each name in DashboardDialogs, with a component that
 * accepts that name's payload. A new dialog therefore fails the type check until it is added here.
 */
const DIALOGS: { [Name in DialogName]: ComponentType<DashboardDialogProps<Name>> } = {
  giftLoss: lazyPart(() => import('@/catalogue/GiftLossModal').then((m) => m.GiftLossModal)),
  productEditor: lazyPart(() =>
    import('@/catalogue/ProductEditorModal').then((m) => m.ProductEditorModal),
  ),
  categoryManager: lazyPart(() =>
    import('@/catalogue/CategoryManagerModal').then((m) => m.CategoryManagerModal),
  ),
  addToShoppingList: lazyPart(() =>
    import('@/catalogue/AddToShoppingListModal').then((m) => m.AddToShoppingListModal),
  ),
  shoppingLists: lazyPart(() =>
    import('@/catalogue/ShoppingListModal').then((m) => m.ShoppingListModal),
  ),
  storeWallet: lazyPart(() => import('../wallet/StoreWalletModal').then((m) => m.StoreWalletModal)),
  customers: lazyPart(() => import('@/store_finance/CustomersModal').then((m) => m.CustomersModal)),
  conversation: lazyPart(() => import('./ConversationDialog').then((m) => m.ConversationDialog)),
}

function SharedDialog<Name extends DialogName>({
  name,
  dashboard,
}: DashboardTabProps & { name: Name }) {
  // The annotation keeps name and payload tied to the same Name, so the payload below is typed for
  // exactly this dialog.
  const Content: ComponentType<DashboardDialogProps<Name>> = DIALOGS[name]
  return (
    <PiledDialog of={dashboard.dialogs} name={name}>
      {(control, payload) => <Content {...control} dashboard={dashboard} payload={payload} />}
    </PiledDialog>
  )
}

/**
 * Object.keys returns plain strings, hence the cast. It holds because DIALOGS has no keys besides
 * the dialog names.
 */
export const SharedDialogs = ({ dashboard }: DashboardTabProps) =>
  (Object.keys(DIALOGS) as DialogName[]).map((name) => (
    <SharedDialog key={name} name={name} dashboard={dashboard} />
  ))
