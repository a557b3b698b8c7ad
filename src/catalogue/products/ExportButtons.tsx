/*
 * Offers two exports: the products currently shown as one CSV, or everything through a list of
 * writers. Both buttons wait until the products are read. The product export goes through the same
 * `writeProducts` in both cases and differs only in the list it is given.
 */
import { useQueryClient } from '@tanstack/react-query'
import { Download, FolderDown } from 'lucide-react'
import { useTransition } from 'react'
import { runExport } from '@/core/files/useExport'
import type { Dashboard } from '@/store/dashboard'
import type { Product } from '@/store/records'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import { Button } from '@/ui/Button'
import { exportInventoryCsv } from '../inventory/inventoryCsv'
import { handleExportAllCsv } from './exportAllCsv'
import { exportProductsCsv } from './productsCsv'

export function ExportButtons({
  dashboard,
  products,
  shown,
}: {
  dashboard: Dashboard
  /** All products; undefined until they are read, as the file would otherwise be empty. */
  products: readonly Product[] | undefined
  /**
   * The products left after filtering; only the single export uses them.
   */
  shown: readonly Product[]
}) {
  const { store, access } = dashboard
  const queryClient = useQueryClient()
  const [isExporting, whileExporting] = useTransition()
  const writeProducts = (filteredProducts: readonly Product[]) =>
    exportProductsCsv({ ...dashboard, filteredProducts })

  const writeInventory = async () => {
    // Without the right to manage the inventory the ingredients aren't requested, and the file is
    // written with products alone. A failed read rejects here, before anything of this file is
    // written.
    const ingredients = access.canManageInventory
      ? await queryClient.fetchQuery(inventoryQueries.ingredients(store.id))
      : []
    exportInventoryCsv(store, { products: products ?? [], ingredients })
  }
  // Passed as functions, so no file is written until `handleExportAllCsv` calls them.
  const writers = [() => writeProducts(products ?? []), writeInventory]
  // The result is returned to the transition, so that a promise keeps `isExporting` true until it
  // settles.
  const exportAll = () => whileExporting(() => handleExportAllCsv(dashboard, writers))

  // The `async` wrapper turns an error thrown by the writer into a rejected promise.
  const exportShown = () =>
    void runExport({ write: async () => writeProducts(shown), failure: 'No se pudo exportar CSV' })

  const look = { look: 'quiet', size: 'small', disabled: !products } as const
  return (
    <>
      <Button {...look} icon={<Download />} onClick={exportShown}>
        Exportar CSV
      </Button>
      <Button {...look} icon={<FolderDown />} isBusy={isExporting} onClick={exportAll}>
        Exportar TODO (CSV)
      </Button>
    </>
  )
}
