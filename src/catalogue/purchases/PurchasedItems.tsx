/*
 * Shows the items of a purchase invoice as a printable table, with a text for when there are none.
 * The exchange rate decides the columns: with one, unit cost and total each get a second column in
 * bolívars, worked out from the same dollar function as the column before it. Names, units and
 * totals come from invoiceTexts, which chooses among the fields that an item may lack.
 */
import { formatAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { PurchasedItem } from '@/store/stock/purchaseRecords'
import { Section } from '@/ui/Card'
import { groupAmount } from '@/ui/fields/cleanAmount'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { atHand } from '@/ui/lists/Loaded'
import { itemName, itemTotal, itemUnit } from './invoiceTexts'

const unitCost = (item: PurchasedItem) => toNumber(item.unit_cost_usdt)

/** Names the option too, as rows of one product may differ only in that. */
function Description({ item }: { item: PurchasedItem }) {
  const name = itemName(item)
  return (
    <>
      {name}
      {item.modifier_name && item.modifier_name !== name && (
        <span className="font-normal text-soft"> · {item.modifier_name}</span>
      )}
    </>
  )
}

function columnsAt(vesPerUsdt: number | null): Column<PurchasedItem>[] {
  // Gives a list of one column or none, so that spreading it leaves no gap. A rate of null or 0
  // drops the column.
  const inBolivars = (title: string, dollarsOf: typeof unitCost): Column<PurchasedItem>[] =>
    vesPerUsdt
      ? [{ title, isNumber: true, cell: (item) => formatAmount(dollarsOf(item) * vesPerUsdt) }]
      : []
  return [
    { title: 'Descripción', cell: (item) => <Description item={item} /> },
    { title: 'Cantidad', isNumber: true, cell: (item) => formatAmount(item.quantity) },
    { title: 'Unidad', cell: itemUnit },
    {
      title: 'Costo unitario (USD)',
      isNumber: true,
      cell: (item) => groupAmount(unitCost(item).toFixed(4)),
    },
    ...inBolivars('Costo unitario (Bs)', unitCost),
    {
      title: 'Total (USD)',
      isNumber: true,
      isMain: true,
      // The stored total, or quantity times unit cost where that is missing or 0: 3 at 2.50 give
      // 7.50.
      cell: (item) => formatAmount(itemTotal(item)),
    },
    ...inBolivars('Total (Bs)', itemTotal),
  ]
}

export const PurchasedItems = ({
  items,
  vesPerUsdt,
}: {
  items: PurchasedItem[]
  vesPerUsdt: number | null
}) => (
  <Section title="Ítems">
    <DataTable
      label="Ítems"
      isPrinted
      read={atHand(items)}
      columns={columnsAt(vesPerUsdt)}
      keyOf={({ id }) => id}
      empty="Esta factura no tiene ítems registrados."
    />
  </Section>
)
