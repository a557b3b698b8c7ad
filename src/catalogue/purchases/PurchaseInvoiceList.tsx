/*
 * Lists the store's purchase invoices in a table that reads them again at an interval. Three small
 * functions turn an invoice into dollars, and `columnsAt` uses them both for sorting and for the
 * cells, adding bolívares when there is a rate. Opening a row is left to the caller, and only
 * offered to users with the right to it.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount } from '@/core/format'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import type { DashboardTabProps } from '@/store/dashboard'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { PurchaseInvoice } from '@/store/stock/purchaseRecords'
import { owedOf } from '@/store/stock/purchaseSums'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { debtColour, invoiceDay } from './invoiceTexts'

const totalUsd = (invoice: PurchaseInvoice) => toNumber(invoice.total_cost_usdt)
const paidUsd = (invoice: PurchaseInvoice) => toNumber(invoice.amount_paid_usdt)
/**
 * The debt is derived here from total and paid through `owedOf`, as a row's own amounts are all it
 * needs.
 */
const owedUsd = (invoice: PurchaseInvoice) => owedOf(totalUsd(invoice), paidUsd(invoice))

/**
 * The rate is a parameter because the cells close over it: a new rate needs new columns.
 */
function columnsAt(vesPerUsdt: number | null): Column<PurchaseInvoice>[] {
  // Builds one amount column. `dollarsOf` feeds both the order and the cell, so rows are sorted by
  // the number and not by its formatted text. Only the pending column passes `colourOf`; the
  // others get no class.
  const amounts = (title: string, dollarsOf: typeof totalUsd, colourOf?: typeof debtColour) => ({
    title,
    isNumber: true,
    // Sorting brings up the few debts among hundreds of invoices.
    sortBy: dollarsOf,
    // For 12.5 dollars at a rate of 40 the cell shows 12.5 and, beside it, 500 Bs, both formatted.
    // With a null rate only the dollars appear.
    cell: (invoice: PurchaseInvoice) => {
      const dollars = dollarsOf(invoice)
      return (
        // On a card each amount has a line of its own, with the bolívares beside it.
        <span className="inline-grid gap-x-2 @max-lg:inline-flex @max-lg:min-w-48">
          <span className={colourOf?.(dollars)}>{formatAmount(dollars)}</span>
          {vesPerUsdt && (
            <span className="text-note font-normal whitespace-nowrap text-faint">
              {formatAmount(dollars * vesPerUsdt)} Bs
            </span>
          )}
        </span>
      )
    },
  })
  return [
    { title: 'Fecha', cell: invoiceDay },
    {
      title: 'Proveedor',
      isMain: true,
      cell: (row) => row.supplier_name || 'Sin proveedor',
      // Sorts by the stored name, so "Sin proveedor" is only shown and plays no part in the order.
      sortBy: (row) => row.supplier_name,
    },
    { title: 'Factura', cell: (row) => row.invoice_number || '-' },
    amounts('Total USD', totalUsd),
    amounts('Pagado USD', paidUsd),
    amounts('Pendiente USD', owedUsd, debtColour),
  ]
}

/**
 * Rows can be opened with either the inventory or the accounting right; without both, `onOpen` is
 * undefined.
 */
export function PurchaseInvoiceList({
  dashboard: { store, access, vesPerUsdt },
  onOpen,
}: DashboardTabProps & { onOpen: (invoice: PurchaseInvoice) => void }) {
  // An invoice registered on a phone must show up here, or it would be registered twice.
  const refetchInterval = pollEvery(60_000)
  const purchases = useQuery({ ...purchaseQueries.list(store.id), refetchInterval })
  // Undefined until the first load, which hides the count, whereas an empty list does show "0
  // registrada(s)".
  const count = purchases.data?.length
  return (
    <TitledCard
      title="Facturas de compra"
      unfold="Ver las facturas de compra"
      beside={
        count !== undefined && <span className="text-note text-soft">{count} registrada(s)</span>
      }
    >
      <DataTable
        label="Facturas de compra"
        read={purchases}
        columns={columnsAt(vesPerUsdt)}
        keyOf={({ id }) => id}
        onOpen={access.canManageInventory || access.canSeeAccountingTab ? onOpen : undefined}
        isShort
        failure="No pudimos cargar las facturas de compra"
        empty={<QuietLine>Aún no has registrado facturas de compra.</QuietLine>}
      />
    </TitledCard>
  )
}
