import { useQuery } from '@tanstack/react-query'
import { readNow } from '@/core/writes/storedNow'
import type { DashboardTabProps } from '@/store/dashboard'
import { Button } from '@/ui/Button'
import { ExportListButton } from './ExportListButton'
import { shoppingQueries } from './queries'

/** Buttons that open and print the list that the stock table's "+ Pedido" fills. */
export function ShoppingListButtons({ dashboard: { store, access, dialogs } }: DashboardTabProps) {
  const enabled = access.canManageInventory
  const query = shoppingQueries.active(store.id)
  const items = useQuery({ ...query, enabled }).data?.items
  // Read again before printing, as lines may have been added on a phone.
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
