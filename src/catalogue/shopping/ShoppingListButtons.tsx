import { useQuery } from '@tanstack/react-query'
import type { DashboardTabProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { ExportListButton } from './ExportListButton'
import { shoppingQueries } from './queries'

/** The stock table's ways to the list that its "+ Pedido" fills. */
export function ShoppingListButtons({ dashboard: { store, access, dialogs } }: DashboardTabProps) {
  const enabled = access.canManageInventory
  const items = useQuery({ ...shoppingQueries.active(store.id), enabled }).data?.items
  return (
    <>
      <Button
        look="quiet"
        size="small"
        disabled={!enabled}
        onClick={() => dialogs.open('shoppingLists')}
      >
        🧾 Mis listas{items && ` (${items.length})`}
      </Button>
      <ExportListButton size="small" disabled={!enabled} items={items}>
        📄 Exportar PDF
      </ExportListButton>
    </>
  )
}
