import { useQuery } from '@tanstack/react-query'
import { readNow } from '@/core/writes/useCheckedWrite'
import type { DashboardTabProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { ExportListButton } from './ExportListButton'
import { shoppingQueries } from './queries'

/** The stock table's ways to the list that its "+ Pedido" fills. */
export function ShoppingListButtons({ dashboard: { store, access, dialogs } }: DashboardTabProps) {
  const enabled = access.canManageInventory
  const query = shoppingQueries.active(store.id)
  const items = useQuery({ ...query, enabled }).data?.items
  // Whoever walks along the shelves with a phone prints here what it has put on the list.
  const read = async () => (await readNow(query)).items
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
      <ExportListButton size="small" disabled={!enabled} read={read}>
        📄 Exportar PDF
      </ExportListButton>
    </>
  )
}
