import type { Invoice } from '@/store/orders/orderRecords'
import type { NamedColor } from '@/store/products/colorNames'
// Not loaded late: a ticket that is printed at once would come out without its lines.
import { InvoiceItemRows } from './sheet/InvoiceItemRows'

/** The table of what an invoice sold. */
export function InvoiceLines({
  invoice,
  currency,
  parseModifierColorFromName,
}: {
  invoice: Invoice
  currency: 'USD' | 'USDT'
  /** The public page passes `parseColorTag`, the till the rule of this name. */
  parseModifierColorFromName: (name: unknown) => NamedColor
}) {
  return (
    <table className="w-full">
      <thead className="text-note text-soft">
        <tr>
          <th className="py-2 pr-2 text-left font-medium">Producto</th>
          <th className="px-1.5 py-2 text-right font-medium">Cant.</th>
          <th className="px-1.5 py-2 text-right font-medium">P. unit {currency}</th>
          <th className="py-2 pl-1.5 text-right font-medium">Total {currency}</th>
        </tr>
      </thead>
      <tbody>
        <InvoiceItemRows
          orderId={invoice.id}
          items={invoice.items}
          parseModifierColorFromName={parseModifierColorFromName}
        />
      </tbody>
    </table>
  )
}
